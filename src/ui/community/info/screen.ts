/*
 * Puts the import of ChatInfo in a function, so its module loads on demand.
 */
import { lazyScreen } from '../../common/lazy-screen';

export const ChatInfo = lazyScreen(
  async () => (await import('./ChatInfo')).ChatInfo,
  'chat.info.groupInformationId',
);
