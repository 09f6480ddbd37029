import { lazyScreen } from '@/ui/shell/lazy-screen';

export default lazyScreen(
  async () => (await import('@/ui/company/Companies')).Companies,
  'brand.companies',
);
