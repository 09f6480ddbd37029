/*
 * Settings route for the font size, with its screen imported on demand.
 */
import { lazyScreen } from '@/ui/common/lazy-screen';

export default lazyScreen(
  async () => (await import('@/ui/settings/font-size/FontSize')).FontSize,
  'fontSize.title',
);
