import { lazyScreen } from '@/ui/common/lazy-screen';

export default lazyScreen(
  async () => (await import('@/ui/console/devices/DeviceChanges')).DeviceChanges,
  'deviceLink.changeAdmin',
);
