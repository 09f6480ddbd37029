import { lazyScreen } from '@/ui/common/lazy-screen';

export default lazyScreen(
  async () => (await import('@/ui/ads/Ads')).Ads,
  'settings.advertiseOnKelvorSettings',
);
