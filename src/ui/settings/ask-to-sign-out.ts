import { t } from '@/i18n';
import { hasUnsent, logout } from '@/lib/store';
import { showDialog } from '../kit';

/** Says so when something would be lost that the user wrote. */
const question = () =>
  [
    t('settings.doYouWantToSignOutOnSettings'),
    ...(hasUnsent() ? [t('settings.signOutLosesUnsent')] : []),
  ].join('\n\n');

export const askToSignOut = () =>
  showDialog(t('settings.signOutSettings'), question(), [
    { text: t('settings.noSettings'), style: 'cancel' },
    { text: t('settings.signOut'), style: 'destructive', onPress: () => logout() },
  ]);
