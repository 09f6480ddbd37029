/*
 * Chooses how one page of the viewer is drawn. Without access there is only a notice; otherwise a
 * photo goes to `ImagePage`, and a video to `VideoPage` or, on a desktop, through `WatchedClip` to
 * `DesktopClip`. Props that the pages share are gathered in `common`, while those for dragging and
 * opening go to photos alone.
 */
import { StyleSheet, View } from 'react-native';
import type { SharedValue } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n';
import { mediaUrl } from '@/lib/media';
import { useStore } from '@/lib/store';
import { isDesktop } from '@/platform/desktop';
import { mediaName } from '../common/media-name';
import { Txt } from '../kit';
import { DesktopClip } from './DesktopClip';
import { ImagePage } from './ImagePage';
import type { MediaAccess, ViewerPage } from './pages';
import type { PageSize, Place } from './photo-hand';
import { VideoPage } from './VideoPage';

interface PageViewProps {
  page: ViewerPage;
  access: MediaAccess;
  /** Whether it is the page in front. */
  active: boolean;
  size: PageSize;
  chrome: boolean;
  y: SharedValue<number>;
  from?: Place;
  presence: SharedValue<number>;
  onTap: () => void;
  onClose: () => void;
  setPagingLocked: (pageKey: string, isLocked: boolean) => void;
}

/** One page of the viewer, or a notice that the user may not see it. */
export function PageView(props: PageViewProps) {
  const { page, access, active, size, chrome } = props;
  const { bottom } = useSafeAreaInsets();
  const { uri, video, m } = page;
  if (!access.allowed) {
    return (
      <View style={[styles.fill, styles.middle]}>
        <Txt color="#fff" center>
          {t('media.viewerUnavailable')}
        </Txt>
      </View>
    );
  }
  const { tkey } = m?.media ?? {};
  // Stays undefined for a message that has a local file, so the page then relies on `uri` alone.
  const thumb = tkey && !m?.local_uri ? mediaUrl(tkey) : undefined;
  const common = {
    uri,
    protectedMedia: access.protectedMedia,
    active,
    label: mediaName(video, m),
    onTap: props.onTap,
    ...size,
  };
  if (!video) {
    const { y, from, presence, onClose, setPagingLocked } = props;
    const rest = { y, from, presence, onClose, setPagingLocked };
    // A new address or thumbnail mounts a fresh `ImagePage`, so the failed load or retry count of
    // the old picture doesn't carry over.
    return (
      <ImagePage key={`${uri} ${tkey}`} pageKey={page.key} thumb={thumb} {...common} {...rest} />
    );
  }
  if (!isDesktop) {
    return (
      <VideoPage {...common} poster={thumb} chrome={chrome} bottom={bottom} caption={!!m?.text} />
    );
  }
  // Only the page in front mounts a player, because `DesktopClip` starts playing as soon as it
  // mounts and a neighbour would play along.
  return active ? (
    <View style={[styles.fill, chrome && styles.aboveEnd]}>
      <WatchedClip uri={uri} protectedMedia={access.protectedMedia} />
    </View>
  ) : null;
}

function WatchedClip(props: { uri: string; protectedMedia: boolean }) {
  const me = useStore((state) => state.me);
  const watermark = [me?.name, me?.username && `@${me.username}`].filter(Boolean).join(' · ');
  return <DesktopClip {...props} watermark={watermark} />;
}

const styles = StyleSheet.create({
  fill: { width: '100%', height: '100%' },
  middle: { alignItems: 'center', justifyContent: 'center', padding: 24 },
  aboveEnd: { paddingBottom: 72 },
});
