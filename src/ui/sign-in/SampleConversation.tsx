/*
 * Turns a fixed list of translated texts into chat bubbles that fade in by turns. The list is
 * built once at module load, and each entry passes through `Appear` for its delay and `Bubble` for
 * its looks. The layout, not the code, decides how many are seen, by wrapping those that don't fit
 * out of view.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { Txt } from '../kit';
import { useTheme } from '../kit/look/theme';
import { Appear } from './Appear';

/**
 * Without `isMine` the message counts as somebody else's.
 */
interface Sample {
  from: string;
  text: string;
  isMine?: boolean;
}

/**
 * The order sets the delays: 80, 160 and 240 ms. The texts double as React keys, so no two may be
 * equal.
 */
const SAMPLES: Sample[] = [
  {
    from: `${t('welcome.firstSampleName')} · ${t('welcome.contentCreatorsWelcome')}`,
    text: t('welcome.whensTheBestTimeToPostAWelcome'),
  },
  {
    from: `${t('welcome.secondSampleNameWelcome')} · ${t('welcome.shopOwnersWelcome')}`,
    text: t('welcome.iPostedAPollInTheGroupWelcome'),
    isMine: true,
  },
  {
    from: `${t('welcome.entrepreneursWelcome')} · ${t('welcome.channelWelcome')}`,
    text: t('welcome.theQAHasStartedRaiseYourWelcome'),
    isMine: true,
  },
];

/**
 * Sample messages from the communities, in the space that is left. The bubbles appear one after
 * another, as in a chat.
 */
export const SampleConversation = () => (
  <View style={styles.room}>
    <View style={styles.bubbles}>
      {/* An empty first item, since the first one never wraps: a bubble could be cut off there. */}
      <View style={styles.row} />
      {SAMPLES.map((sample, index) => (
        <Appear key={sample.text} after={80 * (index + 1)} style={styles.row}>
          <Bubble {...sample} />
        </Appear>
      ))}
    </View>
  </View>
);

/**
 * The user's own bubbles have a fill and no border, while the others need a thin line to stand out
 * from the page.
 */
function Bubble({ from, text, isMine }: Sample) {
  const theme = useTheme();
  const colours = isMine
    ? { backgroundColor: theme.mine }
    : { backgroundColor: theme.surface, borderWidth: 1, borderColor: theme.line };
  return (
    <View style={[styles.bubble, isMine && styles.mine, colours]}>
      <Txt w="bold" size={13} color={isMine ? theme.mineLink : theme.accent}>
        {from}
      </Txt>
      <Txt size={15.5} color={isMine ? theme.mineInk : theme.ink}>
        {text}
      </Txt>
    </View>
  );
}

/**
 * The bubbles are absolute, so they add nothing to the height of `room`, which just takes the
 * space left over. An item that doesn't fit wraps into a second column, beyond the full-width
 * first one, where `overflow` hides it. In a height of 200, 178 remain after the padding: two
 * bubbles of 70 with their gaps need 160, and a third would need 240, so it disappears whole.
 */
const styles = StyleSheet.create({
  room: { flexGrow: 1, minHeight: 24 },
  bubbles: {
    ...StyleSheet.absoluteFill,
    flexWrap: 'wrap',
    justifyContent: 'center',
    overflow: 'hidden',
    rowGap: 10,
    paddingTop: 6,
    paddingBottom: 16,
  },
  row: { width: '100%' },
  bubble: {
    maxWidth: '86%',
    alignSelf: 'flex-start',
    borderRadius: 14,
    paddingHorizontal: 14,
    paddingVertical: 10,
  },
  mine: { alignSelf: 'flex-end' },
});
