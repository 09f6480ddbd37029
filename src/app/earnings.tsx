import { lazyScreen } from '@/ui/shell/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/money/Earnings')).Earnings,
  'features.earnings',
);

export default function Earnings() {
  return <Body />;
}
