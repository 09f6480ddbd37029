/** Gives spinners a label for screen readers; phones announce them by themselves. */
import { forwardRef } from 'react';
import Original from 'react-native-web/dist/exports/ActivityIndicator';

export default forwardRef(function ActivityIndicator(props, ref) {
  // Loaded on render: this module loads before the storage opens, which holds the language.
  const { t } = require('@/i18n');
  return <Original accessibilityLabel={t('common.loading')} {...props} ref={ref} />;
});
