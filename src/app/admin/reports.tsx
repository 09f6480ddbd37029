import { lazyScreen } from '@/ui/common/lazy-screen';

export default lazyScreen(
  async () => (await import('@/ui/console/reports/AdminReports')).AdminReports,
  'settings.reportsSettings',
);
