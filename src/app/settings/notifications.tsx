/*
 * Settings route for notifications, with the `NotificationSettings` screen imported on demand.
 */
import { lazyScreen } from '@/ui/common/lazy-screen';

export default lazyScreen(
  async () =>
    (await import('@/ui/settings/notifications/NotificationSettings')).NotificationSettings,
  'settings.notificationsSettings',
);
