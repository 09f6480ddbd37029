import { lazyScreen } from '@/ui/shell/lazy-screen';

export default lazyScreen(
  async () => (await import('@/ui/company/NewBrand')).NewBrand,
  'brand.create',
);
