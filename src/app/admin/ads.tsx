import { lazyScreen } from '@/ui/shell/lazy-screen';

export default lazyScreen(
  async () => (await import('@/ui/console/ads/AdsReview')).AdminAds,
  'settings.adsSettings',
);
