import { useLocalSearchParams } from 'expo-router';
import type { ViewerParams } from '@/ui/viewer/pages';
import { Viewer } from '@/ui/viewer/Viewer';

export default function ViewerRoute() {
  return <Viewer params={useLocalSearchParams() as ViewerParams} />;
}
