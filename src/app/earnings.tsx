import { useFeature } from '@/lib/features';
import { lazyScreen } from '@/ui/common/lazy-screen';
import { earningsTitle } from '@/ui/money/earnings-title';

const Body = lazyScreen(
  async () => (await import('@/ui/money/Earnings')).Earnings,
  ({ hasPayments }) => earningsTitle(hasPayments),
);

export default function Earnings() {
  return <Body hasPayments={useFeature('payments')} />;
}
