import { useLocalSearchParams } from 'expo-router';
import { ChatInfo } from '@/ui/community/info/screen';

export default function ChatInfoScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <ChatInfo id={id} />;
}
