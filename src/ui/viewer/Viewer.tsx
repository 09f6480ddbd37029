import { Image } from 'expo-image';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n';
import { useViewedMedia } from '@/lib/media-cache';
import { isProtectedChat } from '@/lib/private-messages';
import { useStore } from '@/lib/store';
import { allowCapture, preventCapture } from '@/platform/screen-capture';
import { VideoView } from '@/platform/video-view';
import { goBack, Icon, Press, Txt, useLightStatusBar } from '../kit';
import { usePicture, useShownAddress } from '../message/use-picture';

interface ViewerProps {
  uri: string;
  chatId?: string;
  isPrivate: boolean;
  isVideo: boolean;
}

/** One picture or video on the whole screen. */
export function Viewer({ uri, chatId, isPrivate, isVideo }: ViewerProps) {
  useLightStatusBar();
  const insets = useSafeAreaInsets();
  const chat = useStore(({ chats }) => (chatId ? chats[chatId] : undefined));
  const isProtected = isPrivate || isProtectedChat(chat, chatId ?? '');
  const mayCapture = !(chat?.no_screenshots && chat.role === 'member');
  useEffect(() => {
    if (mayCapture) return undefined;
    preventCapture('viewer');
    return () => allowCapture('viewer');
  }, [mayCapture]);

  return (
    <View style={styles.screen}>
      {isVideo ? (
        <Clip uri={uri} isProtected={isProtected} />
      ) : (
        <Picture uri={uri} isProtected={isProtected} />
      )}
      <Press
        accessibilityLabel={t('common.back')}
        onPress={goBack}
        style={[styles.back, { top: insets.top + 6 }]}
      >
        <Icon name="arrowBack" color="#fff" />
      </Press>
    </View>
  );
}

interface PageProps {
  uri: string;
  isProtected: boolean;
}

function Picture({ uri, isProtected }: PageProps) {
  const picture = usePicture(uri, { protectedContent: isProtected });
  const [isBroken, setIsBroken] = useState(false);
  if (isBroken) {
    return (
      <Txt color="#fff" center>
        {t('media.viewerUnavailable')}
      </Txt>
    );
  }
  return (
    <Image
      {...picture}
      contentFit="contain"
      transition={120}
      accessibilityLabel={t('Bubble.photoBubble')}
      onError={() => setIsBroken(true)}
      style={StyleSheet.absoluteFill}
    />
  );
}

function Clip({ uri, isProtected }: PageProps) {
  const media = useViewedMedia(useShownAddress(uri), { protected: isProtected });
  return media.uri ? (
    <VideoView uri={media.uri} headers={media.headers} style={styles.clip} />
  ) : null;
}

const styles = StyleSheet.create({
  screen: { flex: 1, justifyContent: 'center', backgroundColor: '#000' },
  clip: { width: '100%', height: '100%' },
  back: {
    position: 'absolute',
    start: 8,
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0,0,0,0.45)',
  },
});
