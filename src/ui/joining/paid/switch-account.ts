import { t } from '@/i18n';
import { router } from '@/lib/navigation';
import { keepJoin } from '@/lib/shell/saved-links';
import { hasUnsent, logout } from '@/lib/store';
import { askFirst, useChange } from '../../kit';
import { emailHref } from '../../sign-in/awaited-address';

const agreesToLoss = () =>
  askFirst(t('settings.signOut'), t('settings.signOutLosesUnsent'), {
    text: t('settings.signOut'),
    style: 'destructive',
  });

/** Signs out, then in with the address that paid. After that, the payment's screen opens again. */
export function useSwitchAccount(id: string, session?: string) {
  const [isSwitching, change] = useChange();
  const switchTo = async (email: string) => {
    if ((await hasUnsent()) && !(await agreesToLoss())) return;
    await change(async (stays) => {
      await logout();
      keepJoin(id, session); // after the sign-out, which clears all settings
      router.run((bound) => bound.replace(emailHref(email)), stays);
    });
  };
  return { isSwitching, switchTo };
}
