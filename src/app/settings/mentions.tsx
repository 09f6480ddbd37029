/*
 * Settings route for mentions, with the `MentionSettings` screen imported on demand.
 */
import { lazyScreen } from '@/ui/shell/lazy-screen';

export default lazyScreen(
  async () => (await import('@/ui/settings/notifications/MentionSettings')).MentionSettings,
  'settings.mentionsMentions',
);
