import { useLayoutEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { isRTL, t } from '@/i18n';
import { usePrefs } from '@/lib/prefs';
import { isPrivateMessage } from '@/lib/private-messages';
import { isReactableMessage } from '@/lib/reaction-rules';
import { haptic } from '@/platform/haptics';
import { Avatar, Txt } from '../kit';
import { useAvatarSize, useTheme } from '../theme';
import { bubbleColours } from './bubble-colours';
import type { BubbleProps, WindowRect } from './bubble-props';
import { BubbleFooter, type MessageAction, RetryRow } from './BubbleFooter';
import { ForwardHeader, PrivateHeader, ReplyBox, SenderLine } from './BubbleHeaders';
import { ExpiredMedia } from './FileMedia';
import { HiddenBlock } from './HiddenBlock';
import { firstUrl, LinkPreview } from './LinkPreview';
import { boxCorners, viewOf } from './message-parts';
import { MessageContent } from './MessageContent';
import { MessageText } from './MessageText';
import { ReactionChips } from './ReactionChips';
import { SwipeAndHold } from './SwipeAndHold';
import { useBubbleTaps } from './use-bubble-taps';

const AVATAR = 34;

/** A message that somebody wrote. */
export function UserBubble(props: BubbleProps) {
  const { chatId, m, mine, myId, isGroup, showName, showAvatar = true, measurement } = props;
  const { onJumpTo, onName, onReact, onRetry } = props;
  const theme = useTheme();
  const corner = usePrefs((prefs) => prefs.corner);
  const avatarSize = useAvatarSize(AVATAR);

  const isDeleted = m.kind === 'deleted';
  const isPrivate = isPrivateMessage(m);
  const isProtected = isPrivate || !!props.protectedContent;
  const colours = bubbleColours(theme, mine, isPrivate);
  const hasFace = isGroup && !mine;
  const view = viewOf(m);
  const isPicture = view === 'image' || view === 'video';
  const url = m.kind === 'text' && !m.hidden && !isProtected ? firstUrl(m.text) : null;

  const { box, canReact, canSwipe, canHold, taps, touchesMedia, ...act } = useBubbleActions(props);
  const control = taps?.control ?? {};

  return (
    <View
      style={[
        styles.row,
        { marginTop: showName ? 7 : 2, justifyContent: mine ? 'flex-end' : 'flex-start' },
      ]}
    >
    </View>
  );
}
