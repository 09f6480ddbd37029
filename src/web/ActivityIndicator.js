/** Phones say by themselves that something is on its way. */
import { forwardRef } from 'react';
import Original from 'react-native-web/dist/exports/ActivityIndicator';

export default forwardRef(function ActivityIndicator(props, ref) {
  // Not before it is drawn: this module loads before the storage opens, and the language is read from there.
  const { t } = require('@/i18n');
  return <Original accessibilityLabel={t('common.loading')} {...props} ref={ref} />;
});
