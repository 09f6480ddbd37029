/*
 * Draws the things a message can contain, outside the full bubble: linked text, a link preview,
 * voice players, lesson cards and emoji. The same set is drawn twice, in the user's colours and in
 * those of others, and a third panel holds emoji in several sizes and lesson thumbnails. The
 * playable sound is made in memory as a WAV file and reaches the voice player as an object URL.
 * Emoji entities are found by searching the text, so the samples need no offsets written by hand.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { getOfficialEmoji, onlyEmoji, reactionKey, splitEnts } from '@/lib/emoji';
import { toast } from '@/lib/toast';
import { Txt } from '../kit';
import { useTheme } from '../kit/look/theme';
import { Emo } from '../message/Emo';
import { LessonCard } from '../message/LessonCard';
import { LessonThumbnail } from '../message/LessonThumbnail';
import { LinkPreview } from '../message/LinkPreview';
import { ReactionGlyph, rich, richLinks } from '../message/rich-text';
import { firstUrl } from '../message/text-links';
import { VoiceMedia } from '../message/VoiceMedia';
import { VoiceView } from '../message/VoiceView';
import { Wallpaper } from '../message/Wallpaper';
import { hard, say } from './samples';

/**
 * Forty heights between 0 and 1. The playable voice message gets them in the user's bubble and
 * null in the other one, which shows it both with and without a waveform.
 */
const WAVES = Array.from({ length: 40 }, (_, index) =>
  Math.abs(Math.sin(index / 3) * Math.cos(index)),
);

/** Returns a short tone, to have something to play without a server. */
function tone(seconds: number): string {
  // One byte is one sample, so three seconds take 24,000 bytes after the 44-byte header, 24,044 in
  // all.
  const rate = 8000;
  const bytes = new Uint8Array(44 + rate * seconds);
  // Shares its buffer with bytes: letters are written through the array and numbers through the
  // view. The true passed to the setters selects little-endian order, which RIFF requires.
  const view = new DataView(bytes.buffer);
  const write = (at: number, text: string) => bytes.set(new TextEncoder().encode(text), at);
  write(0, 'RIFF');
  // The RIFF size leaves out the first eight bytes, so three seconds give 24,036.
  view.setUint32(4, bytes.length - 8, true);
  write(8, 'WAVEfmt ');
  view.setUint32(16, 16, true);
  // Format 1 is uncompressed PCM, and the 1 at offset 22 is a single channel.
  view.setUint16(20, 1, true);
  view.setUint16(22, 1, true);
  view.setUint32(24, rate, true);
  // Bytes per second are the rate times channels times bytes per sample, here 8000 × 1 × 1. A
  // change to stereo or 16 bits has to change this, the block size at 32, the bits at 34 and the
  // data length together.
  view.setUint32(28, rate, true);
  view.setUint16(32, 1, true);
  view.setUint16(34, 8, true);
  write(36, 'data');
  view.setUint32(40, rate * seconds, true);
  // Eight-bit WAV samples are unsigned with silence at 128, so the wave runs from 88 to 168. One
  // cycle takes 2π × 4, about 25 samples, which gives a tone near 318 Hz.
  for (let n = 0; n < rate * seconds; n += 1) bytes[44 + n] = 128 + 40 * Math.sin(n / 4);
  return URL.createObjectURL(new Blob([bytes], { type: 'audio/wav' }));
}

/**
 * The texts also serve as React keys and so must differ. In the second, an Arabic comma touches
 * the address, which shows where the link is taken to end.
 */
const TEXTS = [
  'Up 📈 we go, see www.example.org/club. Ask @layla_h',
  `${hard.withAddress} https://example.org/rules، @layla_h`,
  `${hard.mixedTitle} 📈`,
];
/**
 * Marks the first 📈 and no later one: in '📈 📈' the second stays a plain character. 'Up 📈 we go'
 * gives offset 3, and the length is 2 because the emoji takes two UTF-16 units.
 */
const entitiesOf = (text: string) => {
  const o = text.indexOf('📈');
  return o < 0 ? [] : [{ o, l: 2, e: 's_bull' }];
};

function Texts({ mine }: { mine: boolean }) {
  const theme = useTheme();
  // Links need a colour that suits the bubble behind them, so the user's own bubbles have a
  // separate one.
  const color = mine ? theme.mineLink : theme.accent;
  return TEXTS.map((text) => (
    <Txt key={text} size={15.5} textFlow="content" content={text}>
      {richLinks(text, entitiesOf(text), 19, color, undefined, (name) => toast(name))}
    </Txt>
  ));
}

/** The contents of messages, in the user's own bubbles and in those of others. */
export function Content() {
  const theme = useTheme();
  // Kept in state because each call makes a new blob and a new URL; calling it during render would
  // hand the player another address every time.
  const [sound] = useState(() => tone(3));
  const lesson = { lessonId: 'ls_candles', chatId: 'c_course', protectedContent: false };
  return (
    <View>
      <Wallpaper />
      {[true, false].map((mine) => (
        <View
          key={String(mine)}
          style={[
            styles.bubble,
            mine ? styles.own : styles.other,
            { backgroundColor: mine ? theme.mine : theme.theirs },
          ]}
        >
          <Texts mine={mine} />
          <LinkPreview url={firstUrl('https://example.org/summer-walk')!} mine={mine} />
          <View testID={`voice ${mine ? 'mine' : 'theirs'}`}>
            <VoiceMedia
              uri={sound}
              protectedContent={false}
              waveform={mine ? WAVES : null}
              dur={3}
              mine={mine}
            />
          </View>
          <VoiceView mine={mine} waveform={WAVES} loading pos={0} total={75} onToggle={nothing} />
          <VoiceView mine={mine} waveform={WAVES} failed pos={0} total={75} onToggle={nothing} />
          <LessonCard
            {...lesson}
            mine={mine}
            at={75.9}
            title={say.longTitle}
            question
            width={250}
          />
          <LessonCard
            {...lesson}
            mine={mine}
            at={0}
            title={say.title}
            question={false}
            width={250}
          />
        </View>
      ))}
      <View style={[styles.bubble, styles.other, { backgroundColor: theme.theirs }]}>
        <ScrollView horizontal contentContainerStyle={styles.row}>
          {getOfficialEmoji().map(({ id }) => (
            <Emo key={id} id={id} size={64} />
          ))}
        </ScrollView>
        <View style={styles.row}>
          {getOfficialEmoji().map(({ id }) => (
            <Emo key={id} id={id} />
          ))}
        </View>
        <View style={styles.row}>
          {['👍', '❤', '❤️', '🔥', '😂', reactionKey('s_fire')].map((key) => (
            <ReactionGlyph key={key} k={key} />
          ))}
        </View>
        <Txt>{rich('📈 📈', entitiesOf('📈 📈'), 19)}</Txt>
        <Txt>{String(onlyEmoji(splitEnts('📈', entitiesOf('📈'))))}</Txt>
        <View style={styles.row}>
          <LessonThumbnail style={styles.poster} completed />
          <LessonThumbnail style={styles.poster} />
        </View>
      </View>
    </View>
  );
}

/**
 * Declared below its use, which works because Content reads it when it renders, after the module
 * has loaded.
 */
const nothing = () => undefined;

const styles = StyleSheet.create({
  bubble: { margin: 10, padding: 10, borderRadius: 16, gap: 8, width: 290 },
  own: { alignSelf: 'flex-end' },
  other: { alignSelf: 'flex-start' },
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  poster: { width: 100, aspectRatio: 1.6 },
});
