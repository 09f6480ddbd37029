/** What a message's text is made of: words, emoji, links and mentions. */
import type { ReactElement } from 'react';
import { Linking, Platform, Text } from 'react-native';
import { contentFlow } from '@/i18n';
import {
  hasArabicLetters,
  hasOverrides,
  isolateIdentifiers,
  isolateNumbers,
  isolateLtr,
  toLatinDigits,
} from '@/i18n/text';
import { type EmojiPart, reactionCustomId, splitEnts } from '@/lib/emoji';
import type { TextEntityRecord } from '@/lib/records';
import { SAID } from '../common/said';
import { latinFonts } from '../kit/look/fonts';
import { useInterfaceScale } from '../kit/look/theme';
import { Emo } from './Emo';
import { EmojiInText } from './EmojiInText';
import { mayHaveLinks, type TextRun, textRuns } from './text-links';

export type RichText = string | (string | ReactElement)[];

type Entities = readonly TextEntityRecord[] | null | undefined;

/** Plain emoji that some fonts draw as letters, in the colour of the text. */
const IS_DRAWN_AS_SIGN = /^[\u2600-\u27bf]$/;
const AS_EMOJI = '\ufe0f';

/** The emoji of a reaction. */
export function ReactionGlyph({ k, size = 14 }: { k: string; size?: number }) {
  const scale = useInterfaceScale();
  const id = reactionCustomId(k);
  if (id) return <Emo id={id} size={size + 4} />;
  return (
    <Text
      allowFontScaling={false}
      style={{ fontSize: size * scale, lineHeight: (size + 6) * scale, color: '#000' }}
    >
      {toLatinDigits(k) + (IS_DRAWN_AS_SIGN.test(k) ? AS_EMOJI : '')}
    </Text>
  );
}

const isPage = Platform.OS === 'web';

const emojiOf = ({ e, alt }: EmojiPart, size: number, key: string) => (
  <EmojiInText key={key} id={e} alt={alt} size={size} />
);

/** The text with its emoji drawn, for use in a `Txt`. */
export const rich = (text: string, ents: Entities, size: number): RichText =>
  ents && ents.length > 0
    ? splitEnts(text, ents).map((part, index) =>
        typeof part === 'string' ? part : emojiOf(part, size, `e${index}`),
      )
    : text;

/** In the page a press begins with the pointer. */
const touched = (onPressIn?: () => void) => (isPage ? { onPointerDown: onPressIn } : { onPressIn });

/** Links in the page are real ones, for the keyboard, the middle button and "copy address". */
const opens = (url: string): object =>
  isPage
    ? { href: url, hrefAttrs: { target: 'blank', rel: 'noopener noreferrer' } }
    : { onPress: () => void Linking.openURL(url).catch(() => undefined) };

const pressedByEnter = (press: () => void): object =>
  isPage
    ? { tabIndex: 0, onKeyDown: (event: KeyboardEvent) => event.key === 'Enter' && press() }
    : {};

/** The text with its emoji drawn, and with links and mentions in `color` that can be pressed. */
export function richLinks(
  text: string,
  ents: Entities,
  size: number,
  color: string,
  onPressIn?: () => void,
  onMention?: (name: string) => void,
): RichText {
  if (!mayHaveLinks(text)) return rich(text, ents, size);
  // Text around a link must not change how its address reads.
  const isMixed = hasArabicLetters(text) || hasOverrides(text);
  const normal = (written: string) => toLatinDigits(written).normalize('NFC');
  const shown = (written: string) => (isMixed ? isolateLtr : String)(normal(written));
  const readsFromRight = contentFlow(text) === 'rtl';
  /** The text between the links. In browsers the message's spoken label already contains it. */
  const between = (written: string, key: string) => {
    const whole = (isMixed ? isolateIdentifiers : String)(normal(written));
    return (
      <Text key={key} {...SAID}>
        {readsFromRight ? isolateNumbers(whole) : whole}
      </Text>
    );
  };

  const drawRun = (run: TextRun, key: string) => {
    if (run.kind === 'text') return isPage ? between(run.text, key) : run.text;
    const isLink = run.kind === 'link';
    const press = !isLink && onMention ? () => onMention(run.name) : undefined;
    return (
      <Text
        key={key}
        allowFontScaling={false}
        suppressHighlighting
        accessibilityRole={isLink || press ? 'link' : undefined}
        {...(isLink || press ? touched(onPressIn) : {})}
        {...(isLink ? opens(run.url) : press && { onPress: press, ...pressedByEnter(press) })}
        style={isLink ? { color } : { color, fontFamily: latinFonts.bold }}
      >
        {shown(run.text)}
      </Text>
    );
  };

  return splitEnts(text, ents).flatMap((part, index) =>
    typeof part === 'string'
      ? textRuns(part).map((run, place) => drawRun(run, `${index}-${place}`))
      : [emojiOf(part, size, `e${index}`)],
  );
}
