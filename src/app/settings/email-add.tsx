/*
 * Settings route for adding an email address, with its form imported on demand.
 */
import { lazyScreen } from '@/ui/shell/lazy-screen';

export default lazyScreen(async () => (await import('@/ui/settings/emails/AddEmail')).AddEmail);
