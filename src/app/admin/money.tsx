import { lazyScreen } from '@/ui/shell/lazy-screen';

export default lazyScreen(
  async () => (await import('@/ui/console/money/Money')).AdminMoney,
  'settings.earningsAndWithdrawalsSettings',
);
