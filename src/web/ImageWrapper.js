/** A picture without a name is there to be seen only. Screen readers would say its address otherwise. */
import Original from 'expo-image/src/web/ImageWrapper';
import { forwardRef } from 'react';

export default forwardRef(function ImageWrapper({ accessibilityLabel = '', ...props }, ref) {
  return <Original {...props} ref={ref} accessibilityLabel={accessibilityLabel} />;
});
