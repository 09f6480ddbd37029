/*
 * Two buttons shared by the menu's strip and the quick bar: one for a single reaction, one that
 * shows or hides the rest. Neither holds state; the caller passes in what is selected or expanded
 * and changes it on a press.
 */
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { t } from '@/i18n';
import { reactionName } from '@/lib/emoji';
import { Icon, Press } from '../../kit';
import { useInterfaceScale, useTheme } from '../../kit/look/theme';
import { ReactionGlyph } from '../../message/rich-text';

/** A larger emoji doesn't fit its button, whatever the user's text size. */
const LARGEST_GLYPH = 32;

interface ReactionButtonProps {
  reaction: string;
  /** Whether it is the user's own. */
  selected: boolean;
  /**
   * The wished size; the button may draw it smaller.
   */
  glyph: number;
  haptic?: boolean;
  onPress: () => void;
  style: StyleProp<ViewStyle>;
}

/**
 * The glyph's limit shrinks as the interface scale grows: at scale 1 a wish for 40 gives 32, at
 * 1.25 it gives 32 / 1.25 = 25.6. The highlight comes last among the styles, so it wins over a
 * background set by the caller.
 */
export function ReactionButton({
  reaction,
  selected,
  glyph,
  haptic,
  onPress,
  style,
}: ReactionButtonProps) {
  const theme = useTheme();
  const scale = useInterfaceScale();
  return (
    <Press
      haptic={haptic}
      accessibilityLabel={reactionName(reaction)}
      accessibilityState={{ selected }}
      onPress={onPress}
      style={[styles.centred, style, selected && { backgroundColor: theme.accentSoft }]}
    >
      <ReactionGlyph k={reaction} size={Math.min(glyph, LARGEST_GLYPH / scale)} />
    </Press>
  );
}

interface MoreReactionsProps {
  expanded: boolean;
  /** Diameter of the circle. */
  size: number;
  haptic?: boolean;
  onPress: () => void;
}

/**
 * `size` changes only the visible circle. The pressable area stays 44 by 44, so a circle of 32 has
 * 6 around it on each side.
 */
export function MoreReactions({ expanded, size, haptic, onPress }: MoreReactionsProps) {
  const theme = useTheme();
  const circle = { width: size, height: size, borderRadius: size / 2 };
  return (
    <Press
      haptic={haptic}
      accessibilityLabel={t('chat.touch.moreReactions')}
      accessibilityState={{ expanded }}
      onPress={onPress}
      style={[styles.centred, styles.more]}
    >
      <View
        style={[
          styles.centred,
          circle,
          { backgroundColor: theme.surface2 },
          expanded && styles.turned,
        ]}
      >
        <Icon name="down" size={18} color={theme.ink2} />
      </View>
    </Press>
  );
}

const styles = StyleSheet.create({
  centred: { alignItems: 'center', justifyContent: 'center' },
  more: { width: 44, height: 44 },
  turned: { transform: [{ rotate: '180deg' }] },
});
