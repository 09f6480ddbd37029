/*
 * Renders a card with a text, a link or name, or both. The text is cut to a few lines and gets a
 * toggle if it counts as long. That is decided first by its character count, then, for shorter
 * texts, by measuring an invisible copy without a line limit.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { Press, Txt, useLineHeight } from '../kit';
import { radius, useTheme } from '../kit/look/theme';

const SIZE = 15;
/**
 * Serves both as the limit of the folded text and in the height that the invisible copy is
 * compared with.
 */
const LINES = 3;
/** Longer descriptions can be folded even if they take only a few lines. */
const SHORT = 130;

interface InfoDescriptionProps {
  about?: string | null;
  /** An "@" name or a public link, as shown. */
  link?: string | null;
  /** The link leads to a web page; otherwise it is a name. */
  publicLink?: boolean;
  /**
   * Without it, the link is still shown but can't be pressed.
   */
  onLink?: () => void;
}

/** A community's or person's description. Needs a new `key` for each text to start folded. */
export function InfoDescription({ about, link, publicLink, onLink }: InfoDescriptionProps) {
  const theme = useTheme();
  // An empty string counts as missing, like null. This return has to stay below the hook call,
  // since hooks must run in the same order on each render.
  if (!about && !link) return null;
  return (
    <View style={[styles.card, { backgroundColor: theme.surface }]}>
      {about ? <Description text={about} /> : null}
      {link ? (
        <Press
          accessible={!!onLink}
          disabled={!onLink}
          dim={false}
          haptic={false}
          onPress={onLink}
          style={styles.link}
        >
          <Txt size={SIZE} color={theme.accent} numberOfLines={1} style={styles.flush}>
            {link}
          </Txt>
          <Txt size={12.5} dim={3}>
            {t(publicLink ? 'chatErgonomics.publicLink' : 'chatErgonomics.username')}
          </Txt>
        </Press>
      ) : null}
    </View>
  );
}

function Description({ text }: { text: string }) {
  const theme = useTheme();
  const lineHeight = useLineHeight(SIZE);
  const [isOpen, setIsOpen] = useState(false);
  // Only the starting value: 131 characters or more count as long at once and are never measured.
  // Nothing sets it back to false, so it lasts until the component is remounted.
  const [isLong, setIsLong] = useState(text.length > SHORT);
  return (
    <View>
      <Txt size={SIZE} textFlow="content" numberOfLines={isOpen ? undefined : LINES}>
        {text}
      </Txt>
      {!isLong && (
        <View
          aria-hidden
          importantForAccessibility="no-hide-descendants"
          onLayout={({ nativeEvent: { layout } }) => {
            // The extra half line absorbs rounding. With a line height of 20 the limit is 70, so
            // three lines (60) stay as they are and four (80) get the toggle. Setting the state
            // also removes the measured copy.
            if (layout.height > (LINES + 0.5) * lineHeight) setIsLong(true);
          }}
          style={styles.whole}
        >
          <Txt size={SIZE} textFlow="content">
            {text}
          </Txt>
        </View>
      )}
      <Txt size={12.5} dim={3}>
        {t('chatErgonomics.description')}
      </Txt>
      {isLong && (
        <Press
          haptic={false}
          accessibilityState={{ expanded: isOpen }}
          onPress={() => setIsOpen(!isOpen)}
          style={styles.more}
        >
          <Txt w="bold" size={14} color={theme.accent}>
            {t(isOpen ? 'chatErgonomics.less' : 'chatErgonomics.more')}
          </Txt>
        </Press>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { borderRadius: radius.l, paddingHorizontal: 16, paddingVertical: 12, gap: 8 },
  /** Renders the full text invisibly, to count its lines. */
  whole: { position: 'absolute', top: 0, left: 0, right: 0, opacity: 0, pointerEvents: 'none' },
  more: { minHeight: 44, justifyContent: 'center', alignSelf: 'flex-start' },
  link: { minHeight: 44, justifyContent: 'center' },
  flush: { paddingHorizontal: 0 },
});
