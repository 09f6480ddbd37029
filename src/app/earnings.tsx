import { useFeature } from '@/lib/features';
import { lazyScreen } from '@/ui/common/lazy-screen';
import { useEarningsTitle } from '@/ui/money/earnings-title';

const Body = lazyScreen(
  async () => (await import('@/ui/money/Earnings')).Earnings,
  ({ title }) => title,
);

export default function Earnings() {
  return <Body title={useEarningsTitle()} hasPayments={useFeature('payments')} />;
}
