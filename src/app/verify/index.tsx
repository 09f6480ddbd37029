/*
 * Shows the start of account verification, optionally for one chat.
 */
import { useLocalSearchParams } from 'expo-router';
import { isChatId } from '@/lib/discovery';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/verification/VerifyHome')).VerifyHome,
  'settings.verifyMyAccountsSettings',
);

export default function Verify() {
  const { chat } = useLocalSearchParams<{ chat?: string }>();
  // A `chat` parameter that fails `isChatId` is dropped, and the screen then opens as if none was
  // given.
  return <Body chatId={isChatId(chat) ? chat : undefined} />;
}
