import { lazyScreen } from '@/ui/common/lazy-screen';

export default lazyScreen(
  async () => (await import('@/ui/joining/invitations/Invitations')).Invitations,
  'settings.invitationsSettings',
);
