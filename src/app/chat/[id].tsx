import { useLocalSearchParams } from 'expo-router';
import type { ChatHistoryProps } from '@/ui/chat/ChatHistory';
import { ChatHistory } from '@/ui/chat/screens';
import { ProtectionGate } from '@/ui/message/ProtectionGate';

export { ChatFailure as ErrorBoundary } from '@/ui/chat/ChatFailure';

export default function ChatScreen() {
  const params = useLocalSearchParams() as unknown as ChatHistoryProps;
  return (
    <ProtectionGate key={params.id} chatId={params.id}>
      <ChatHistory {...params} />
    </ProtectionGate>
  );
}
