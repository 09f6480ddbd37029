import { useLocalSearchParams } from 'expo-router';
import { Viewer } from '@/ui/chat/screens';
import type { ViewerParams } from '@/ui/common/open-viewer';

export default function ViewerRoute() {
  return <Viewer params={useLocalSearchParams() as ViewerParams} />;
}
