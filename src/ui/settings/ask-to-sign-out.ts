import { t } from '@/i18n';
import { logout } from '@/lib/store';
import { showDialog } from '../kit';

export const askToSignOut = () =>
  showDialog(t('settings.signOutSettings'), t('settings.doYouWantToSignOutOnSettings'), [
    { text: t('settings.noSettings'), style: 'cancel' },
    { text: t('settings.signOut'), style: 'destructive', onPress: () => logout() },
  ]);
