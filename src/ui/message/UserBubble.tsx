/*
 * Draws the row of one written message, with the sender's face, the box, the reaction chips and,
 * after a failed send, a retry row. The touch rules decide from the props which gestures exist,
 * and one touch handler per bubble supplies the callbacks for them. The same content is then
 * placed in a plain view for a measurement copy, or in the swipe-and-hold wrapper for a live
 * message.
 */
import type { ReactNode, Ref } from 'react';
import { StyleSheet, View } from 'react-native';
import { isRTL } from '@/i18n';
import type { MessageRecord } from '@/lib/records';
import { Avatar, columns } from '../kit';
import { useAvatarSize } from '../kit/look/theme';
import { FACE, faceOf, frame } from './bubble-frame';
import type { BubbleProps } from './bubble-props';
import { touchRules, useBubbleTouch } from './bubble-touch';
import { BubbleBox } from './BubbleBox';
import { RetryRow } from './BubbleFooter';
import { ReactionChips } from './ReactionChips';
import { SwipeAndHold } from './SwipeAndHold';

interface UserBubbleProps extends BubbleProps {
  ref?: Ref<View>;
  /** Lies over the whole row. */
  flash: ReactNode;
}

/** A message that somebody wrote: the sender's picture, the box, and what belongs under it. */
export function UserBubble({ ref, flash, ...props }: UserBubbleProps) {
  const { m, mine, isGroup, showName, showAvatar = true, measurement } = props;
  const { canReact, hearsTaps, canSwipe, canHold } = touchRules(props);
  const touch = useBubbleTouch(props);
  const hasFace = isGroup && !mine;
  // Where taps aren't listened for, the chips and the retry row get no handlers to spread.
  const control = hearsTaps ? touch.control : {};
  const place = [
    frame.column,
    mine ? styles.mine : styles.theirs,
    hasFace ? frame.besideFace : frame.atEdge,
  ];
  const content = (
    <>
      <BubbleBox {...props} touch={touch} hearsTaps={hearsTaps} />
      <ReactionChips
        m={m}
        mine={mine}
        myId={props.myId}
        canReact={canReact}
        onReact={props.onReact}
        touch={control}
      />
      {m.status === 'failed' && <RetryRow m={m} onPress={touch.retry} touch={control} />}
    </>
  );

  // `collapsable={false}` keeps a native view for this row on Android, so that the ref has
  // something to measure.
  return (
    <View
      ref={ref}
      collapsable={false}
      style={[frame.row, columns.text, mine && frame.atRight, showName ? frame.apart : frame.near]}
    >
      {hasFace && <SenderFace m={m} isShown={showAvatar} />}
      {measurement ? (
        <View style={place}>{content}</View>
      ) : (
        <SwipeAndHold
          id={m.id}
          canSwipe={canSwipe}
          canHold={canHold}
          onSwipeStart={touch.lose}
          onReply={touch.reply}
          onHold={touch.openMenu}
          {...(hearsTaps ? touch.column : {})}
          style={place}
        >
          {content}
        </SwipeAndHold>
      )}
      {flash}
    </View>
  );
}

/** Takes its width beside all messages of a run, but shows the picture only beside the last. */
function SenderFace({ m, isShown }: { m: MessageRecord; isShown: boolean }) {
  const size = useAvatarSize(FACE);
  const { sender } = m;
  return (
    <View aria-hidden style={[frame.face, faceOf(size)]}>
      {isShown && <Avatar size={FACE} name={sender.anon ? '؟' : sender.name} seed={sender.id} />}
    </View>
  );
}

/**
 * Flex alignment mirrors with the language, so the two ends are swapped back: with `isRTL`,
 * 'flex-start' is the right edge, and own messages stay on the right.
 */
const LEFT = isRTL ? 'flex-end' : 'flex-start';
const RIGHT = isRTL ? 'flex-start' : 'flex-end';

const styles = StyleSheet.create({ mine: { alignItems: RIGHT }, theirs: { alignItems: LEFT } });
