import { useLocalSearchParams } from 'expo-router';
import { ChatHistory, type ChatHistoryProps } from '@/ui/chat/ChatHistory';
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
