/*
 * Shows the wallet, imported on demand; the route reads no parameters.
 */
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/money/Wallet')).Wallet,
  'settings.walletSettings',
);

export default function Wallet() {
  return <Body />;
}
