import { lazyScreen } from '@/ui/shell/lazy-screen';

export default lazyScreen(
  async () => (await import('@/ui/settings/devices/EnterLinkCode')).EnterLinkCode,
  'deviceLink.enter',
);
