import { lazyScreen } from '@/ui/common/lazy-screen';

export default lazyScreen(
  async () => (await import('@/ui/settings/devices/EnterLinkCode')).EnterLinkCode,
  'deviceLink.enter',
);
