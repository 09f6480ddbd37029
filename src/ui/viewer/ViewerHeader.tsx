/*
 * Draws the bar at the top of the viewer: the way back, who sent the message in front and when,
 * and the buttons for forwarding and the menu. It holds no state. Without a message an empty space
 * takes the sender's place, and a button without a handler is left out. The counter hangs below
 * the bar and appears only if there is more than one page.
 */
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, { type AnimatedStyle } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n';
import { localizeDisplayName } from '@/i18n/server';
import type { MessageRecord } from '@/lib/records';
import { sentAt } from '../common/media-name';
import { Avatar, IconButton, Txt } from '../kit';

interface ViewerHeaderProps {
  /** Who sent what is in front, and when. */
  message: MessageRecord | null;
  /** Which page it is, of how many. */
  current: number;
  total: number;
  onClose: () => void;
  onForward?: () => void;
  onMenu?: () => void;
  /**
   * Applied last, so it wins over the bar's own styles.
   */
  style: StyleProp<AnimatedStyle<ViewStyle>>;
}

const FACE = 34;

export function ViewerHeader(props: ViewerHeaderProps) {
  // `current` counts from 0 but is shown from 1: with 2 of 5, the counter's text gets 3 and 5.
  const { message, current, total, onClose, onForward, onMenu } = props;
  // As padding, the inset lets the shade reach the screen's upper edge while the buttons stay
  // below the status bar.
  const { top } = useSafeAreaInsets();
  return (
    <Animated.View style={[styles.shade, { paddingTop: top }, props.style]}>
      <View style={styles.row}>
        <IconButton icon="back" label={t('common.back')} color="#fff" onPress={onClose} />
        {message ? <Sender message={message} /> : <View style={styles.texts} />}
        {onForward && (
          <IconButton icon="forward" label={t('chat.forwardId')} color="#fff" onPress={onForward} />
        )}
        {onMenu && (
          <IconButton icon="more" label={t('common.moreOptions')} color="#fff" onPress={onMenu} />
        )}
      </View>
      {total > 1 && (
        <View style={styles.count}>
          <Txt size={12} color="#fff" center>
            {t('viewer.itemPosition', { current: current + 1, total })}
          </Txt>
        </View>
      )}
    </Animated.View>
  );
}

/**
 * The fragment makes avatar and texts direct children of the row, which spaces and aligns them. A
 * sender's title takes precedence over the name.
 */
function Sender({ message }: { message: MessageRecord }) {
  const { sender } = message;
  const name = localizeDisplayName(sender.name);
  return (
    <>
      <Avatar size={FACE} name={sender.anon ? '?' : name} seed={sender.id} />
      <View style={styles.texts}>
        <Txt w="bold" size={15} color="#fff" numberOfLines={1}>
          {sender.title || name}
        </Txt>
        <Txt size={12} color="rgba(255,255,255,0.72)" numberOfLines={2}>
          {sentAt(message)}
        </Txt>
      </View>
    </>
  );
}

/**
 * `texts` fills the free width even when empty, which keeps the buttons at the far end. Its
 * `minWidth` of 0 lets a long name be cut off instead of pushing them out.
 */
const styles = StyleSheet.create({
  shade: {
    position: 'absolute',
    top: 0,
    start: 0,
    end: 0,
    backgroundColor: 'rgba(0,0,0,0.45)',
  },
  row: {
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 6,
    paddingVertical: 4,
  },
  texts: { flex: 1, minWidth: 0 },
  /** Below the header. Touches there are for the photo. */
  count: {
    position: 'absolute',
    top: '100%',
    alignSelf: 'center',
    marginTop: 8,
    paddingHorizontal: 10,
    paddingVertical: 2,
    borderRadius: 12,
    backgroundColor: 'rgba(0,0,0,0.45)',
    pointerEvents: 'none',
  },
});
