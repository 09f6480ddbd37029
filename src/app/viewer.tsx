import { useLocalSearchParams } from 'expo-router';
import { isPrivateSequence } from '@/lib/private-messages';
import { Viewer } from '@/ui/viewer/Viewer';

export default function ViewerRoute() {
  const {
    uri = '',
    chat,
    seq,
    video,
    ...given
  } = useLocalSearchParams<{
    uri?: string;
    chat?: string;
    seq?: string;
    video?: string;
    protected?: string;
  }>();
  const isPrivate = given.protected === '1' || isPrivateSequence(Number(seq));
  return <Viewer uri={uri} chatId={chat} isPrivate={isPrivate} isVideo={video === '1'} />;
}
