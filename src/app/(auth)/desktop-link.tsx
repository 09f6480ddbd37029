import { useLocalSearchParams } from 'expo-router';
import { DesktopLinkWait } from '@/ui/sign-in/DesktopLinkWait';

export default function PendingDesktopLink() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <DesktopLinkWait id={id} />;
}
