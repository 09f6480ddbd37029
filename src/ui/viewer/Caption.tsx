import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import Animated, { type AnimatedStyle } from 'react-native-reanimated';
import type { MessageRecord } from '@/lib/records';
import { Txt } from '../kit';
import { rich } from '../message/rich-text';

const EMOJI = 19;

interface CaptionProps {
  message: MessageRecord;
  /** Below it. */
  room: number;
  style: StyleProp<AnimatedStyle<ViewStyle>>;
}

/** What the sender wrote under a photo or a video. */
export function Caption({ message, room, style }: CaptionProps) {
  return (
    <Animated.View style={[styles.band, { paddingBottom: room }, style]}>
      <Txt color="#fff" numberOfLines={5} content={message.text} textFlow="content">
        {rich(message.text, message.ents, EMOJI)}
      </Txt>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  band: {
    position: 'absolute',
    bottom: 0,
    start: 0,
    end: 0,
    paddingTop: 12,
    paddingHorizontal: 16,
    backgroundColor: 'rgba(0,0,0,0.5)',
    pointerEvents: 'none',
  },
});
