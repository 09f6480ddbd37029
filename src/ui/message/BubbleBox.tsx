/*
 * Lays out one message from top to bottom: header, content, text, link preview and footer. It
 * first works out from the message and the settings which of these parts apply, then passes the
 * same few results to all of them, so that colours, padding and the footer's place agree. Touch
 * handlers come from the caller and are spread over the inner parts. What screen readers hear is
 * built once and given to either the box or the footer.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { usePrefs } from '@/lib/prefs';
import { isPrivateMessage, isSupportChat } from '@/lib/private-messages';
import { bubbleColours } from '../common/bubble-colours';
import { SAID } from '../common/said';
import { Txt } from '../kit';
import { useTheme } from '../kit/look/theme';
import { cornersOf, fillOf, frame, SIDE } from './bubble-frame';
import type { BubbleProps } from './bubble-props';
import { type BubbleTouch, messageActions } from './bubble-touch';
import { BubbleFooter } from './BubbleFooter';
import { ForwardHeader, PrivateHeader, ReplyBox, SenderLine } from './BubbleHeaders';
import { ExpiredMedia } from './FileMedia';
import { footerPlace, roomForFooter } from './footer-place';
import { HiddenBlock } from './HiddenBlock';
import { TILE_WIDTH } from './ImageMedia';
import { firstUrl, LinkPreview } from './LinkPreview';
import { hasText, viewOf } from './message-parts';
import { MessageContent } from './MessageContent';
import { MessageText } from './MessageText';
import { quotedText } from './quoted-text';
import { speakerOf, speechOf } from './speech';
import { mayHaveLinks } from './text-links';

interface BubbleBoxProps extends BubbleProps {
  touch: BubbleTouch;
  /** Whether single and double taps have different actions. */
  hearsTaps: boolean;
}

/** For the page's CSS, which draws the focus ring around the box. */
const FRAMED: object = { dataSet: { bubble: '' } };

/** Padding of a box that shows a picture. */
const PICTURE_SIDE = 4;

/** The coloured box with everything that a message says. */
export function BubbleBox({ touch, hearsTaps, ...props }: BubbleBoxProps) {
  const { chatId, m, mine, isGroup, showName, showAvatar = true, mentionsMe } = props;
  const theme = useTheme();
  // Content inside the box gets a radius 5 smaller, but at least 4: a corner of 16 gives 11, one
  // of 6 gives 4.
  const corner = usePrefs((prefs) => prefs.corner);
  const textSize = usePrefs((prefs) => prefs.textSize);

  // Deleting overrides the rest: such a message shows the deletion text and no forward line,
  // quoted reply, hidden block or expired file, even if its data still has them.
  const isDeleted = m.kind === 'deleted';
  const isPrivate = isPrivateMessage(m);
  // A private message is protected whatever the chat's own setting. The reply box, the content and
  // the text all get this flag.
  const isProtected = isPrivate || !!props.protectedContent;
  const colours = bubbleColours(theme, mine, isPrivate, mentionsMe);
  const { background, ink, link } = colours;
  const view = viewOf(m);
  // The content may be missing. The box then names the kind of message.
  const isEmpty = isDeleted || !(view || hasText(m) || m.hidden || m.media?.expired);
  // Only a sticker that can be drawn loses the box's colour and shadow. One without its picture
  // keeps them, as the text that stands in for it needs a background.
  const isSticker = m.kind === 'sticker' && view === 'gif';
  const isPicture = view === 'image' || view === 'video' || view === 'gif';
  // Hidden text gets no preview, since that would show a link the reader hasn't uncovered yet.
  // Protected messages get none either.
  const url = m.kind === 'text' && !m.hidden && !isProtected ? firstUrl(m.text) : null;
  // The text and the footer must use the same place: for 'last line', the text leaves room that
  // the footer then fills.
  const place = footerPlace(m, view, !!url);
  // Without separate tap actions this is empty, so spreading it over the inner parts adds no
  // handlers.
  const control = hearsTaps ? touch.control : {};
  // Header and footer get the difference, `SIDE - side`, as padding of their own. Their text so
  // stays `SIDE` from the edge, also in a picture's box, where the box itself gives only 4.
  const side = isPicture ? PICTURE_SIDE : SIDE;
  // Private messages have their own header instead. In a chat of two, or on one's own messages,
  // the name would tell nothing.
  const namesSender = showName && isGroup && !mine && !isPrivate;
  // Whether the box has parts that can be pressed or need their own focus. A sender's name counts
  // only if pressing it does something.
  const holdsControls =
    (namesSender && !!props.onName) || !!m.reply_preview || !!view || mayHaveLinks(m.text);
  // Either the box or the footer speaks for the message, never both, so screen readers don't get
  // the same words twice.
  const speaker = speakerOf(holdsControls);
  // A copy made for measuring stays silent.
  const speech = props.measurement ? undefined : speechOf(props, messageActions(props, touch));
  // Must match the conditions of the header's parts below: if it were true without any of them, a
  // sticker would get an empty plate. A deleted message can still name its sender.
  const hasHeader = isPrivate || namesSender || (!isDeleted && !!(m.fwd || m.reply_preview));

  // Later styles win, so the order matters: the picture's top padding and width come after the
  // general ones. That width is the tile plus 4 on each side, so a long caption wraps under the
  // picture instead of widening the box.
  return (
    <View
      ref={touch.setBox}
      collapsable={false}
      {...FRAMED}
      {...(speaker === 'box' && speech)}
      style={[
        frame.box,
        styles.whole,
        cornersOf(corner, mine, showAvatar),
        fillOf(isSticker ? 'transparent' : background, side),
        isPicture && { paddingTop: PICTURE_SIDE, maxWidth: TILE_WIDTH + 2 * side },
        !theme.dark && !isSticker && frame.raised,
        (!!m.media || m.kind !== 'text') && styles.clipped,
      ]}
    >
      {hasHeader && (
        <View
          style={[
            { paddingHorizontal: SIDE - side },
            isSticker && [styles.plate, { backgroundColor: background }],
          ]}
        >
          {isPrivate && <PrivateHeader m={m} mine={mine} />}
          {namesSender && (
            <SenderLine m={m} background={background} onName={props.onName} touch={control} />
          )}
          {!isDeleted && (
            <>
              <ForwardHeader m={m} ink={mine ? ink : undefined} />
              <ReplyBox
                m={m}
                mine={mine}
                ink={ink}
                background={background}
                isSupport={isSupportChat(chatId)}
                isProtected={isProtected}
                onJumpTo={props.onJumpTo}
                touch={control}
              />
            </>
          )}
        </View>
      )}
      {isEmpty && (
        <Txt size={14.5} color={ink} style={styles.empty} {...SAID}>
          {isDeleted ? t('Bubble.thisMessageWasDeletedBubble') : quotedText(m)}
        </Txt>
      )}
      {view && (
        <MessageContent
          view={view}
          m={m}
          chatId={chatId}
          mine={mine}
          isProtected={isProtected}
          isLocked={!!props.lockedContent}
          isCopy={!!props.measurement}
          ink={ink}
          radius={Math.max(4, corner - 5)}
          onMediaTouch={hearsTaps ? touch.onMediaTouch : undefined}
          touch={control}
        />
      )}
      {m.media?.expired && !isDeleted && (
        <View {...SAID}>
          <ExpiredMedia kind={m.kind} name={m.media.name} mine={mine} />
        </View>
      )}
      {m.hidden && !isDeleted && (
        <View {...control} {...SAID}>
          <HiddenBlock key={m.id} text={m.text} ink={ink} background={background} />
        </View>
      )}
      <MessageText
        chatId={chatId}
        m={m}
        ink={ink}
        link={link}
        isProtected={isProtected}
        isCaption={isPicture}
        room={place === 'last line' ? roomForFooter(m, mine, textSize) : undefined}
        onLinkPressIn={hearsTaps ? touch.onLinkPressIn : undefined}
      />
      {url && (
        <View {...control}>
          <LinkPreview url={url} mine={mine} />
        </View>
      )}
      <BubbleFooter
        m={m}
        mine={mine}
        colours={colours}
        place={place}
        side={SIDE - side}
        speech={speaker === 'footer' ? speech : undefined}
      />
    </View>
  );
}

/**
 * `clipped` cuts content at the rounded corners; plain text without media goes without it. `plate`
 * puts colour behind a sticker's header, because the box around it is transparent.
 */
const styles = StyleSheet.create({
  whole: { maxWidth: '100%' },
  clipped: { overflow: 'hidden' },
  plate: { alignSelf: 'flex-start', maxWidth: '100%', marginBottom: 2, borderRadius: 8 },
  empty: { fontStyle: 'italic', opacity: 0.7 },
});
