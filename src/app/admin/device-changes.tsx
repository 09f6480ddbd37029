import { lazyScreen } from '@/ui/shell/lazy-screen';

export default lazyScreen(
  async () => (await import('@/ui/console/devices/DeviceChanges')).DeviceChanges,
  'deviceLink.changeAdmin',
);
