/*
 * Draws a light form of a text message, built from the frame styles, corners and colours of
 * `bubble-frame` and `bubbleColours`, with the text left to `MessageText`. `MessageSketch` doesn't
 * check what it is given, so a caller has to ask `canBeSketched` first: a reply, a reaction or a
 * link preview would simply be absent, and the height would be wrong. That test also demands that
 * the footer fits on the last line of text, because no footer is drawn here.
 */
import { View } from 'react-native';
import { usePrefs } from '@/lib/prefs';
import { isPrivateMessage } from '@/lib/private-messages';
import type { MessageRecord } from '@/lib/records';
import { bubbleColours } from '../common/bubble-colours';
import { avatarColour, columns, legible } from '../kit';
import { keptStyle } from '../kit/look/kept-styles';
import { useAvatarSize, useTheme } from '../kit/look/theme';
import { cornersOf, FACE, faceOf, fillOf, frame, SIDE } from './bubble-frame';
import type { BubbleProps } from './bubble-props';
import { SenderLine } from './BubbleHeaders';
import { footerPlace, roomForFooter } from './footer-place';
import { MessageText } from './MessageText';
import { mayHaveLinks } from './text-links';

/** Only plain text, where nothing else affects the message's height. */
export const canBeSketched = (m: MessageRecord): boolean =>
  m.kind === 'text' &&
  !m.hidden &&
  !m.reply_preview &&
  !m.fwd &&
  !m.status &&
  !m.saving &&
  !(m.ents && m.ents.length > 0) &&
  Object.keys(m.reactions).length === 0 &&
  !isPrivateMessage(m) &&
  !mayHaveLinks(m.text) &&
  footerPlace(m, null, false) === 'last line';

/**
 * The three props in `Required` are optional for a bubble. They have no defaults here, so the
 * caller must settle them.
 */
export type MessageSketchProps = Pick<
  BubbleProps,
  'chatId' | 'm' | 'mine' | 'isGroup' | 'showName'
> &
  Required<Pick<BubbleProps, 'showAvatar' | 'mentionsMe' | 'protectedContent'>>;

/** For tests to find it. */
const SKETCH: object = { dataSet: { sketch: '' } };

/** A message during fast scrolling: only box and text, at the same place and height. */
export function MessageSketch(props: MessageSketchProps) {
  const { chatId, m, mine, isGroup, showName, showAvatar, mentionsMe, protectedContent } = props;
  const theme = useTheme();
  const corner = usePrefs((prefs) => prefs.corner);
  // Needed for the spaces that `roomForFooter` puts after the last word. Without them a last line
  // could wrap differently than it does beside a footer, and the height would jump.
  const textSize = usePrefs((prefs) => prefs.textSize);
  const faceSize = useAvatarSize(FACE);
  const { background, ink, link } = bubbleColours(theme, mine, false, mentionsMe);
  // Others' messages in a group keep a column for the face. It stays even when `showAvatar` is
  // false and is merely left unpainted, so the boxes of one sender line up.
  const hasFace = isGroup && !mine;
  return (
    <View
      style={[frame.row, columns.text, mine && frame.atRight, showName ? frame.apart : frame.near]}
    >
      {hasFace && (
        <View style={[frame.face, faceOf(faceSize), showAvatar && discOf(m.sender.id, faceSize)]} />
      )}
      <View
        {...SKETCH}
        style={[
          frame.column,
          hasFace ? frame.besideFace : frame.atEdge,
          frame.box,
          cornersOf(corner, mine, showAvatar),
          fillOf(background, SIDE),
          !theme.dark && frame.raised,
        ]}
      >
        {showName && hasFace && <SenderLine m={m} background={background} />}
        <MessageText
          chatId={chatId}
          m={m}
          ink={ink}
          link={link}
          isProtected={protectedContent}
          isCaption={false}
          room={roomForFooter(m, mine, textSize)}
        />
      </View>
    </View>
  );
}

const paintOf = keptStyle((backgroundColor: string, borderRadius: number) => ({
  backgroundColor,
  borderRadius,
}));
/**
 * A plain disc where the picture would be. The colour comes from the sender's id, so it stays the
 * same from message to message, and a radius of half the size makes it round: 36 gives 18.
 */
const discOf = (sender: string, size: number) =>
  paintOf(legible(avatarColour(sender), '#ffffff'), size / 2);
