/** Phones say by themselves that something is on its way. */
import { forwardRef } from 'react';
import Original from 'react-native-web/dist/exports/ActivityIndicator';
import { t } from '@/i18n';

export default forwardRef(function ActivityIndicator(props, ref) {
  return <Original accessibilityLabel={t('common.loading')} {...props} ref={ref} />;
});
