import { useFeature } from '@/lib/features';
import { earningsTitle } from '@/ui/money/earnings-title';
import { lazyScreen } from '@/ui/shell/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/money/Earnings')).Earnings,
  ({ hasPayments }) => earningsTitle(hasPayments),
);

export default function Earnings() {
  return <Body hasPayments={useFeature('payments')} />;
}
