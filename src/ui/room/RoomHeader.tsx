/*
 * Shows the room's title bar with a pulsing dot, the chat's title, the speaking mode and a leave
 * button in place of the back button. Title and mode are derived from `chat` on each render, and
 * the title is also passed to `usePageTitle`. Leaving is left to the parent through `onLeave`.
 */
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import { t } from '@/i18n';
import { chatTitle } from '@/i18n/server';
import type { ChatRecord } from '@/lib/records';
import {
  Header,
  MovingTitle,
  Press,
  Txt,
  underWhite,
  usePageTitle,
  useReducedMotion,
} from '../kit';
import { useTheme } from '../kit/look/theme';
import { modeTitle } from './modes';

/**
 * The time of one fade in one direction; a full beat down and back takes 1200 ms.
 */
const BEAT_MS = 600;

function LiveDot() {
  const isStill = useReducedMotion();
  const opacity = useSharedValue(1);
  useEffect(() => {
    // The -1 repeats without end and `true` reverses every second run, so the opacity goes from 1
    // to 0.3 and back without a jump. With reduced motion, setting a plain 1 also stops a beat
    // that is already running.
    opacity.set(isStill ? 1 : withRepeat(withTiming(0.3, { duration: BEAT_MS }), -1, true));
  }, [isStill, opacity]);
  const beating = useAnimatedStyle(() => ({ opacity: opacity.get() }));
  return <Animated.View style={[styles.dot, beating]} />;
}

export function RoomHeader({ chat, onLeave }: { chat: ChatRecord; onLeave: () => void }) {
  const theme = useTheme();
  const title = chatTitle(chat);
  // Without a title for the mode, the second line shows just the general room label.
  const mode = modeTitle(chat.room?.mode);
  usePageTitle(title);
  return (
    <Header
      back={false}
      right={
        <Press
          onPress={onLeave}
          style={[styles.leave, { backgroundColor: underWhite(theme, theme.danger) }]}
        >
          <Txt w="bold" size={14} color="#fff" center>
            {t('chat.leave')}
          </Txt>
        </Press>
      }
    >
      <LiveDot />
      <View style={styles.texts}>
        <MovingTitle
          title={title}
          w="bold"
          size={17}
          color={theme.barInk}
          accessibilityRole="header"
        />
        <Txt size={12.5} color={theme.barInk2} numberOfLines={2}>
          {mode ? `${t('room.voiceRoom')} ${t(mode)}` : t('room.voiceRoomId')}
        </Txt>
      </View>
    </Header>
  );
}

const styles = StyleSheet.create({
  dot: { width: 10, height: 10, borderRadius: 5, backgroundColor: '#FF5A4F', marginStart: 8 },
  texts: { flex: 1, minWidth: 0, paddingHorizontal: 6, paddingVertical: 6 },
  leave: {
    minHeight: 44,
    maxWidth: '40%',
    justifyContent: 'center',
    borderRadius: 22,
    paddingHorizontal: 16,
    paddingVertical: 6,
  },
});
