/*
 * Draws a chip for each reaction on a message, with the number of people who chose it. The
 * component keeps no state: a press only reports the wish through `onReact`, and the chip changes
 * once the message's `reactions` do.
 */
import { StyleSheet, View, type ViewProps } from 'react-native';
import { formatNumber, isRTL, t } from '@/i18n';
import { commaList } from '@/i18n/format';
import { LRM } from '@/i18n/text';
import { reactionName } from '@/lib/emoji';
import { isReactableMessage } from '@/lib/reaction-rules';
import type { MessageRecord } from '@/lib/records';
import { Press, Txt, underWhite } from '../kit';
import { useTheme } from '../kit/look/theme';
import { ReactionGlyph } from './rich-text';

interface ReactionChipsProps {
  m: MessageRecord;
  mine: boolean;
  myId: string;
  canReact: boolean;
  /**
   * A null key takes the user's own reaction back.
   */
  onReact: (message: MessageRecord, key: string | null) => void;
  touch: ViewProps;
}

export function ReactionChips({ m, mine, myId, canReact, onReact, touch }: ReactionChipsProps) {
  const theme = useTheme();
  const chosen = underWhite(theme, theme.accent);
  const keys = Object.keys(m.reactions);
  // A message that can't take reactions shows no chips, even if its record holds some.
  if (keys.length === 0 || !isReactableMessage(m)) return null;
  // Start and end follow the layout's direction, so comparing `mine` with `isRTL` keeps the user's
  // own chips on the right and others' on the left in both. For example, mine in a right-to-left
  // layout is the start, which is the right side.
  return (
    <View style={[styles.chips, mine === isRTL ? styles.atStart : styles.atEnd]} {...touch}>
      {keys.map((key) => {
        // A key whose list is empty still gets a chip, with the count 0.
        const users = m.reactions[key] ?? [];
        const name = reactionName(key);
        // Decides the label, the colours and what a press sends. Without `canReact` the chips
        // remain visible but can't be pressed.
        const selected = users.includes(myId);
        return (
          <Press
            key={key}
            disabled={!canReact}
            dim={false}
            hitSlop={SLOP}
            accessibilityLabel={commaList([
              selected ? t('chat.touch.removeReaction', { emoji: name }) : name,
              formatNumber(users.length),
            ])}
            onPress={() => onReact(m, selected ? null : key)}
            style={[
              styles.chip,
              selected
                ? { backgroundColor: chosen, borderColor: chosen }
                : { backgroundColor: theme.surface, borderColor: theme.line },
            ]}
          >
            <ReactionGlyph k={key} size={14} />
            <Txt w="bold" size={12} color={selected ? theme.accentInk : theme.ink2}>
              {LRM + formatNumber(users.length)}
            </Txt>
          </Press>
        );
      })}
    </View>
  );
}

/**
 * The 2 on each side add up to the gap of 4 between chips, so the touch areas of neighbours in a
 * row meet without overlapping.
 */
const SLOP = { top: 3, bottom: 6, left: 2, right: 2 };

const styles = StyleSheet.create({
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 4, marginTop: 3 },
  atStart: { justifyContent: 'flex-start' },
  atEnd: { justifyContent: 'flex-end' },
  chip: {
    minHeight: 26,
    minWidth: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    paddingHorizontal: 8,
    borderRadius: 8,
    borderWidth: 1,
  },
});
