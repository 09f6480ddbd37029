/** The spoken label of a message: one sentence for the whole bubble. */
import { Platform, type ViewProps } from 'react-native';
import { formatNumber, t } from '@/i18n';
import { clock, commaList } from '@/i18n/format';
import { localizeDisplayName } from '@/i18n/server';
import { reactionName } from '@/lib/emoji';
import { isPrivateMessage, isSupportChat } from '@/lib/private-messages';
import { isReactableMessage } from '@/lib/reaction-rules';
import type { MessageRecord } from '@/lib/records';
import { signalPreview } from '@/lib/signal';
import type { BubbleProps } from './bubble-props';
import type { MessageAction } from './bubble-touch';
import { answerLine, failureText, forwardLine, isEdited, isOnItsWay } from './message-parts';
import { quotedText } from './quoted-text';
import { roleLabel } from './role-label';
import { pressedByKeys } from './touch-events';

const isPage = Platform.OS === 'web';

/** The sender's name; empty in a channel, where posts have no sender. */
function writerOf({ chatId, m, mine, isGroup, showName }: BubbleProps): string {
  const name = localizeDisplayName(m.sender.name);
  if (isPrivateMessage(m)) {
    return mine ? t('private.messageBadge') : t('private.messageFrom', { name });
  }
  if (mine) return t('chat.you');
  if (!isGroup) return isSupportChat(chatId) ? name : '';
  return commaList([name, showName && roleLabel(m.sender.role, m.sender.title)]);
}

/** What a message says, in words. */
export function wordsOf(m: MessageRecord): string {
  if (m.hidden) {
    return m.text
      ? commaList([t('Bubble.hiddenFromMembersPressAndHoldToBubble'), m.text])
      : t('Bubble.contentHiddenUnderCommunityRulesBubble');
  }
  return m.kind === 'signal' && m.signal ? signalPreview(m.signal) : quotedText(m);
}

function stateOf(m: MessageRecord): string {
  if (m.status === 'failed') return failureText(m);
  return isOnItsWay(m) ? t('privateRequests.awaitingConnection') : t('chat.scheduled.sent');
}

function sentenceOf(props: BubbleProps, hasMenu: boolean): string {
  const { m, mine } = props;
  const reactions = isReactableMessage(m) ? Object.entries(m.reactions) : [];
  return commaList([
    writerOf(props),
    forwardLine(m),
    answerLine(m),
    wordsOf(m),
    m.media?.expired && t('file.expired'),
    isEdited(m) && t('Bubble.edited'),
    clock(m.created_at),
    mine && stateOf(m),
    ...reactions.map(([key, people]) => `${reactionName(key)} ${formatNumber(people.length)}`),
    hasMenu && (!!m.hidden || !m.text) && t('chat.touch.messageActions'),
  ]);
}

/**
 * Which view of a bubble has the spoken label. On phones it is the box, unless the box has
 * controls: a labelled view hides its content from screen readers. In browsers it is the footer,
 * because content of a button can't be pressed or selected.
 */
export const speakerOf = (holdsControls: boolean): 'box' | 'footer' =>
  isPage || holdsControls ? 'footer' : 'box';

/** Props of the view with the spoken label, which also offers the message's actions. */
export function speechOf(props: BubbleProps, actions: readonly MessageAction[]): ViewProps {
  const run = (name: string) => actions.find((action) => action.name === name)?.run();
  const menu = actions.find(({ name }) => name === 'messageActions');
  return {
    accessible: true,
    accessibilityLabel: sentenceOf(props, menu !== undefined),
    accessibilityActions: actions.map(({ name, label }) => ({ name, label })),
    onAccessibilityAction: ({ nativeEvent }) => run(nativeEvent.actionName),
    // In browsers, only buttons and images are read by their label instead of their content.
    role: menu ? 'button' : isPage ? 'img' : undefined,
    ...(isPage && !menu && { 'aria-roledescription': t('chatErgonomics.message') }),
    ...(menu && { 'aria-haspopup': 'menu', ...pressedByKeys(menu.run) }),
  };
}
