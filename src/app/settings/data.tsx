/*
 * Settings route for data and storage, with its screen imported on demand.
 */
import { lazyScreen } from '@/ui/common/lazy-screen';

export default lazyScreen(
  async () => (await import('@/ui/settings/data/DataAndStorage')).DataAndStorage,
  'settings.dataAndStorageSettings',
);
