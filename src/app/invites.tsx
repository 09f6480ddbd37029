import { lazyScreen } from '@/ui/shell/lazy-screen';

export default lazyScreen(
  async () => (await import('@/ui/joining/invitations/Invitations')).Invitations,
  'settings.invitationsSettings',
);
