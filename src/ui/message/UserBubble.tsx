import type { ReactNode, Ref } from 'react';
import { StyleSheet, View } from 'react-native';
import { isRTL } from '@/i18n';
import type { MessageRecord } from '@/lib/records';
import { keptStyle } from '../kept-styles';
import { Avatar, columns } from '../kit';
import { useAvatarSize } from '../theme';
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
  const control = hearsTaps ? touch.control : {};
  const place = [
    styles.column,
    mine ? styles.mine : styles.theirs,
    hasFace ? styles.besideFace : styles.atEdge,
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

  return (
    <View
      ref={ref}
      collapsable={false}
      style={[
        styles.row,
        columns.text,
        mine && styles.atRight,
        showName ? styles.apart : styles.near,
      ]}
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

const FACE = 34;

/** Keeps its room through the whole run, of which the last message has the picture. */
function SenderFace({ m, isShown }: { m: MessageRecord; isShown: boolean }) {
  const size = useAvatarSize(FACE);
  const { sender } = m;
  return (
    <View aria-hidden style={[styles.face, faceOf(size)]}>
      {isShown && <Avatar size={FACE} name={sender.anon ? '؟' : sender.name} seed={sender.id} />}
    </View>
  );
}

// Bubbles stand on the same side in every language, so what the layout turns round is turned back here.
const LEFT = isRTL ? 'flex-end' : 'flex-start';
const RIGHT = isRTL ? 'flex-start' : 'flex-end';
const EDGE = 8;

const faceOf = keptStyle((size: number) => ({ width: size, minHeight: size }));

const styles = StyleSheet.create({
  row: { flexDirection: isRTL ? 'row-reverse' : 'row', alignItems: 'flex-end', gap: 6 },
  apart: { paddingTop: 7 },
  near: { paddingTop: 2 },
  atRight: { justifyContent: 'flex-end' },
  face: { [isRTL ? 'marginEnd' : 'marginStart']: EDGE, flexShrink: 0, justifyContent: 'flex-end' },
  column: { flexShrink: 1 },
  mine: { alignItems: RIGHT },
  theirs: { alignItems: LEFT },
  atEdge: { marginHorizontal: EDGE, maxWidth: '82%' },
  besideFace: { maxWidth: '76%' },
});
