/** Lines above a message: its sender, where it was forwarded from, and what it answers. */
import { StyleSheet, View, type ViewProps } from 'react-native';
import { t } from '@/i18n';
import { labelled } from '@/i18n/format';
import { isSupportSystemText, localizeDisplayName } from '@/i18n/server';
import { cutText } from '@/i18n/text';
import type { MessageRecord } from '@/lib/records';
import { nameColour } from '../common/bubble-colours';
import { SAID } from '../common/said';
import { CutText, legible, Pill, Press, Txt, veiled } from '../kit';
import { useTheme } from '../kit/look/theme';
import { answerLine, forwardLine } from './message-parts';
import { quotedText } from './quoted-text';
import { roleLabel } from './role-label';
import { TextIcon } from './TextIcon';

interface HeaderProps {
  m: MessageRecord;
  /**
   * Chooses the wording or the ground colour in the headers below; it does not affect alignment.
   */
  mine: boolean;
}

/**
 * One's own message gets a fixed badge, while that of someone else names its sender.
 */
export function PrivateHeader({ m, mine }: HeaderProps) {
  const theme = useTheme();
  // Uses `||`, so an empty title falls back to the name just as a missing one does.
  const name = localizeDisplayName(m.sender.title || m.sender.name);
  return (
    <View {...SAID} style={styles.line}>
      <TextIcon name="lock" size={13} color={theme.accent} />
      <CutText w="bold" size={12.5} color={theme.accent} lines={1} style={styles.words}>
        {mine ? t('private.messageBadge') : t('private.messageFrom', { name })}
      </CutText>
    </View>
  );
}

interface SenderLineProps {
  m: MessageRecord;
  /** Of the bubble. */
  background: string;
  /**
   * Makes the name pressable. Without it the name is a plain view that carries the SAID props.
   */
  onName?: (message: MessageRecord) => void;
  /**
   * Takes effect only together with `onName`, and its keys win over the Press's own.
   */
  touch?: ViewProps;
}

/** `background` is the bubble's. */
const SenderName = ({ m, background }: { m: MessageRecord; background: string }) => (
  <Txt
    w="bold"
    size={13.5}
    numberOfLines={1}
    color={nameColour(m.sender.id, background)}
    style={styles.flush}
  >
    {localizeDisplayName(m.sender.name)}
  </Txt>
);

export function SenderLine({ m, background, onName, touch }: SenderLineProps) {
  const { sender } = m;
  // An empty label leaves out the pill. With one, the name shrinks first, because the pill keeps
  // its width, up to 140.
  const title = roleLabel(sender.role, sender.title);
  // Built once and placed in either branch, so the name looks the same whether it can be pressed
  // or not.
  const name = <SenderName m={m} background={background} />;
  return (
    <View style={styles.sender}>
      {onName ? (
        <Press
          haptic={false}
          hitSlop={NAME_SLOP}
          onPress={() => onName(m)}
          style={styles.name}
          {...touch}
        >
          {name}
        </Press>
      ) : (
        <View {...SAID} style={styles.name}>
          {name}
        </View>
      )}
      {!!title && (
        <View {...SAID} style={styles.title}>
          <Pill text={title} numberOfLines={1} />
        </View>
      )}
    </View>
  );
}

/** Length of the answered text that is read out, in characters. */
const QUOTED = 120;

/** Small at the bottom, where the text begins. */
const NAME_SLOP = { top: 12, bottom: 2, left: 8, right: 8 };

/**
 * With `ink` the line takes that colour at 0.8 opacity; without it, the accent colour at full
 * strength. A message for which forwardLine returns nothing gets no header.
 */
export function ForwardHeader({ m, ink }: { m: MessageRecord; ink: string | undefined }) {
  const theme = useTheme();
  const from = forwardLine(m);
  if (!from) return null;
  const colour = ink ?? theme.accent;
  return (
    <View {...SAID} style={[styles.line, !!ink && styles.quiet]}>
      <TextIcon name="forward" size={14} color={colour} />
      <CutText size={12.5} color={colour} lines={1} style={styles.words}>
        {from}
      </CutText>
    </View>
  );
}

interface ReplyBoxProps extends HeaderProps {
  ink: string;
  /** Of the bubble. */
  background: string;
  /**
   * Matters only when the answered message is a system one, whose name is then left out.
   */
  isSupport: boolean;
  /**
   * Turns off `cacheText` for the quote, so the text of a protected message is not offered for
   * caching.
   */
  isProtected: boolean;
  /**
   * Receives `reply_to`, the number of the answered message, not that of `m`.
   */
  onJumpTo: (seq: number) => void;
  touch: ViewProps;
}

/**
 * The box is shown even if `reply_to` is null, but a press then does nothing. The test is `!=
 * null`, so a number 0 would still jump.
 */
export function ReplyBox(props: ReplyBoxProps) {
  const { m, mine, ink, background, isSupport, isProtected, onJumpTo, touch } = props;
  const theme = useTheme();
  const { reply_preview: answered, reply_to: seq } = m;
  const line = answerLine(m);
  // Both the preview and its line are needed: the preview fills the box, and the line begins the
  // spoken label.
  if (!answered || !line) return null;
  const { kind, name, text } = answered;
  const isSystem = kind === 'system';
  // The name is drawn on this colour, so `legible` must get it rather than the bubble's: in one's
  // own bubble the two differ by a black veil of 0.06.
  const ground = mine ? veiled(background, '#000000', 0.06) : theme.surface2;
  // The text is checked only for system messages. A member who writes the same words as a support
  // text still has their name shown above the quote.
  const isNameless = isSystem && (isSupport || isSupportSystemText(text));
  // Used twice: on screen in a single line, and in the spoken label cut by QUOTED. For a system
  // message the label is `line` alone, without the quote.
  const quote = quotedText(answered);
  return (
    <Press
      haptic={false}
      accessibilityLabel={isSystem ? line : labelled(line, cutText(quote, QUOTED))}
      onPress={() => seq != null && onJumpTo(seq)}
      style={[
        styles.reply,
        {
          backgroundColor: ground,
          borderStartColor: theme.accent,
        },
      ]}
      {...touch}
    >
      {!isNameless && (
        <Txt
          w="bold"
          size={12.5}
          color={legible(theme.accent, ground)}
          numberOfLines={1}
          style={styles.flush}
        >
          {localizeDisplayName(name)}
        </Txt>
      )}
      <CutText
        size={13}
        color={ink}
        lines={1}
        content={isSystem ? undefined : text || undefined} // the app translates the server's texts
        textFlow="content"
        cacheText={!isProtected}
        style={[styles.flush, styles.quiet]}
      >
        {quote}
      </CutText>
    </Press>
  );
}

/**
 * `reply` has its coloured edge at the start side, so it moves to the right in right-to-left
 * layouts. `words` and `name` may shrink, which lets a long text be cut instead of pushing its
 * neighbours out of the row.
 */
const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  words: { flexShrink: 1 },
  /** In line with the text below, in any script. */
  flush: { paddingHorizontal: 0 },
  sender: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  name: { flexShrink: 1 },
  title: { flexShrink: 0, maxWidth: 140 },
  quiet: { opacity: 0.8 },
  reply: {
    minHeight: 32,
    justifyContent: 'center',
    marginVertical: 3,
    paddingVertical: 3,
    paddingHorizontal: 8,
    borderRadius: 6,
    borderStartWidth: 3,
  },
});
