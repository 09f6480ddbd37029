import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import Animated, { type AnimatedStyle } from 'react-native-reanimated';
import type { MessageRecord } from '@/lib/records';
import { Txt } from '../kit';
import { rich } from '../message/rich-text';

const EMOJI = 19;
/** Height of a video's controls, and the shade that they share with the caption. */
export const CONTROLS = 84;
export const SHADE = 'rgba(0,0,0,0.5)';

interface CaptionProps {
  message: MessageRecord;
  /** The safe area at the bottom. */
  bottom: number;
  /** The controls of a video stand below it. */
  isOverControls: boolean;
  style: StyleProp<AnimatedStyle<ViewStyle>>;
}

/** What the sender wrote under a photo or a video. */
export function Caption({ message, bottom, isOverControls, style }: CaptionProps) {
  return (
    <Animated.View
      style={[
        styles.band,
        isOverControls ? { bottom: bottom + CONTROLS } : { paddingBottom: bottom + 16 },
        style,
      ]}
    >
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
    backgroundColor: SHADE,
    pointerEvents: 'none',
  },
});
