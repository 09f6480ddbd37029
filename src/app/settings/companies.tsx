/*
 * Settings route for companies, with the `Companies` screen imported on demand.
 */
import { lazyScreen } from '@/ui/common/lazy-screen';

export default lazyScreen(
  async () => (await import('@/ui/company/Companies')).Companies,
  'brand.companies',
);
