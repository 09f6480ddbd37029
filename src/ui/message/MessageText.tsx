import { Platform, StyleSheet, View } from 'react-native';
import { contentFlow } from '@/i18n';
import { router } from '@/lib/navigation';
import { usePrefs } from '@/lib/prefs';
import type { MessageRecord } from '@/lib/records';
import { SAID } from '../common/said';
import { Txt } from '../kit';
import { Emo } from './Emo';
import { bigEmoji, hasText } from './message-parts';
import { richLinks } from './rich-text';
import { mayHaveLinks } from './text-links';

interface MessageTextProps {
  chatId: string;
  m: MessageRecord;
  ink: string;
  link: string;
  isProtected: boolean;
  /** The text is under a picture, whose box has less padding. */
  isCaption: boolean;
  /** Spaces after the last word, to keep room for the footer on that line. */
  room?: string;
  onLinkPressIn?: () => void;
}

export function MessageText({
  chatId,
  m,
  ink,
  link,
  isProtected,
  isCaption,
  room,
  onLinkPressIn,
}: MessageTextProps) {
  const size = usePrefs((prefs) => prefs.textSize);
  const big = bigEmoji(m);
  if (big) {
    return (
      <View {...SAID} style={styles.emoji}>
        {big.emoji.map(({ e, alt }, place) => (
          <Emo key={place} id={e} size={big.size} alt={alt} />
        ))}
      </View>
    );
  }
  if (!hasText(m)) return null;
  const openMention = (name: string) =>
    router.push({
      pathname: '/link/[kind]/[ref]',
      params: { kind: 'u', ref: name, chat: chatId },
    });
  return (
    <Txt
      size={size}
      color={ink}
      content={m.text}
      textFlow="content"
      tail={room}
      cacheText={!isProtected}
      selectable={false}
      style={[{ writingDirection: contentFlow(m.text) }, isCaption && styles.caption]}
      {...takesTaps}
      {...(!mayHaveLinks(m.text) && SAID)}
    >
      {richLinks(m.text, m.ents, Math.round(size + 4), link, onLinkPressIn, openMention)}
    </Txt>
  );
}

/** Without a click handler, browsers give a tap to a near element that has one, like the name. */
const takesTaps: object = Platform.OS === 'web' ? { onClick: () => undefined } : {};

const styles = StyleSheet.create({
  emoji: { flexDirection: 'row', gap: 4, marginVertical: 4 },
  caption: { paddingTop: 4, paddingHorizontal: 7 },
});
