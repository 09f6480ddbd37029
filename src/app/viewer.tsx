import { useLocalSearchParams } from 'expo-router';
import { Viewer } from '@/ui/chat/screens';
import type { ViewerParams } from '@/ui/viewer/pages';

export default function ViewerRoute() {
  return <Viewer params={useLocalSearchParams() as ViewerParams} />;
}
