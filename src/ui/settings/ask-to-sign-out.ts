import { t } from '@/i18n';
import { hasUnsent, logout } from '@/lib/store';
import { showDialog } from '../kit';

/** Asks before signing out, and warns if unsent messages would be lost. */
export async function askToSignOut(): Promise<void> {
  const question = [
    t('settings.doYouWantToSignOutOnSettings'),
    ...((await hasUnsent()) ? [t('settings.signOutLosesUnsent')] : []),
  ];
  await showDialog(t('settings.signOutSettings'), question.join('\n\n'), [
    { text: t('settings.noSettings'), style: 'cancel' },
    { text: t('settings.signOut'), style: 'destructive', onPress: () => logout() },
  ]);
}
