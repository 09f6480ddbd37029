/*
 * Settings route that shows `ManagedSecurity`, imported on demand.
 */
import { lazyScreen } from '@/ui/common/lazy-screen';

export default lazyScreen(
  async () => (await import('@/ui/settings/ManagedSecurity')).ManagedSecurity,
  'security.managedGroups',
);
