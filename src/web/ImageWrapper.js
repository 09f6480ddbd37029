/** Hides pictures without a label from screen readers, which would read out their address. */
import Original from 'expo-image/src/web/ImageWrapper';
import { forwardRef } from 'react';

export default forwardRef(function ImageWrapper({ accessibilityLabel = '', ...props }, ref) {
  return <Original {...props} ref={ref} accessibilityLabel={accessibilityLabel} />;
});
