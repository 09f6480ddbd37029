/*
 * Keeps two pieces of state, the message whose menu is open and the message being forwarded, and
 * derives the props of the screen's overlays from them. A press on a message sets the target, from
 * which `menuOf` builds the menu anew at each render. A pressed row goes to `runMessageAction`,
 * whose forward callback sets the second state and so fills the forward sheet. Reactions from the
 * rows, the quick bar and the menu share one path to the store, which also updates the sender
 * history while the timeline is limited to some people.
 */
import { type RefObject, useState } from 'react';
import { errText } from '@/lib/error-texts';
import { pushRecentEmoji } from '@/lib/prefs';
import { hasPrivateVisibility, isPrivateMessage } from '@/lib/private-messages';
import { canReactToMessage } from '@/lib/reaction-rules';
import type { ChatRecord, MessageRecord } from '@/lib/records';
import { react, useStore } from '@/lib/store';
import { toast } from '@/lib/toast';
import type { ForwardSheetProps } from '../../forwarding/ForwardSheet';
import type { ConversationRights } from '../conversation-rights';
import type { SenderScopeState } from '../people/use-sender-scope';
import { useDeletion } from '../use-deletion';
import { messageMenuRows } from './menu-rows';
import type { BubblePreview, OpenMenu } from './MenuMessageRow';
import type { MessageMenuProps } from './MessageMenu';
import type { QuickReactionOverlayHandle, QuickReactionOverlayProps } from './QuickReactionOverlay';
import { QUICK_REACTIONS } from './reactions';
import { runMessageAction } from './run-action';

interface MessageActionsInput {
  chat: ChatRecord;
  rights: ConversationRights;
  /** '' when nobody is signed in. */
  myId: string;
  /**
   * Needed here just to close the quick bar when the menu opens.
   */
  quickReactions: RefObject<QuickReactionOverlayHandle | null>;
  /** Limits the timeline to some people. The store doesn't hold their messages. */
  scope: Pick<SenderScopeState, 'key' | 'loader'>;
  /** Starts a reply in the composer, and ends an edit. */
  onReply: (message: MessageRecord) => void;
  /** Starts an edit in the composer, and ends a reply. */
  onEdit: (message: MessageRecord) => void;
}

export interface MessageActions {
  /** For the rows. */
  onMenu: OpenMenu;
  onReact: (message: MessageRecord, key: string | null) => void;
  /** Props of `QuickReactionOverlay`, `MessageMenu` and `ForwardSheet`, drawn in this order. */
  quick: Omit<QuickReactionOverlayProps, 'ref'>;
  menu: MessageMenuProps;
  forward: ForwardSheetProps;
}

/**
 * The menu works on this snapshot, and its actions receive it too. Chat, rights and pins are
 * current at each render, but of later changes to the message itself only its deletion is
 * followed.
 */
interface MessageMenuTarget {
  /** The message as it was when pressed. */
  m: MessageRecord;
  y: number;
  preview?: BubblePreview;
}

/**
 * A shared constant, so that a chat without pins gets the same array at every render instead of a
 * new one.
 */
const NO_PINS: readonly number[] = [];

/** The menu and reactions of a chat's messages: callbacks for the rows, props for the screen. */
export function useMessageActions(input: MessageActionsInput): MessageActions {
  const { chat, rights, myId, quickReactions, scope, onReply, onEdit } = input;
  const [target, setTarget] = useState<MessageMenuTarget | null>(null);
  const [forwarded, setForwarded] = useState<MessageRecord | null>(null);
  // Hooks must run at every render, so this one gets null while no menu is open.
  const isDeleted = useDeletion(chat.id, target?.m ?? null) !== null;
  const pins = useStore((state) => state.pins[chat.id]) ?? NO_PINS;

  const chatId = chat.id;
  const { allowedReactions, plain, protectedContent } = rights;
  // The fallback applies when no list is given. An empty list stays empty and offers nothing.
  const reactions = allowedReactions ?? QUICK_REACTIONS;
  const limited = chat.reactions?.mode === 'some';
  const { loader, key: scopeKey } = scope;

  // With a scope, the reactions that come back are also written to the history loaded for it. The
  // loader is picked when the user reacts, so a late answer goes to the history it was meant for;
  // if that one has been stopped, `applyReactions` ignores it. Without a scope `onUpdate` is
  // undefined.
  const reactInChat = (m: MessageRecord, key: string | null, ensure?: boolean) => {
    const history = scopeKey ? loader.current : undefined;
    const onUpdate =
      history &&
      (({ seq, reactions: news }: MessageRecord) => {
        if (seq !== null) history.applyReactions(seq, news);
      });
    react(chatId, m, key, { ensure, onUpdate }).catch((error: unknown) =>
      toast(errText(error), 'err'),
    );
  };

  // Forwarding needs no callback from the screen: the action sets `forwarded`, and the sheet's
  // `onClose` clears it.
  const context = { chatId, plain, protectedContent, onReply, onEdit, onForward: setForwarded };
  // `open` can turn false while the target is still set, when the message is deleted or the user
  // may no longer see it. `mine` is the first reaction whose list contains the user: with '👍' by a
  // and '🔥' by b and the user, it is '🔥'.
  const menuOf = ({ m, y, preview }: MessageMenuTarget): MessageMenuProps => ({
    open: !isDeleted && hasPrivateVisibility(chat, m, myId),
    anchorY: y,
    side: sideOf(m, myId, rights.isChannel),
    preview,
    reactions: canReactToMessage(chat, m, rights.supportClosed, myId) ? reactions : undefined,
    limited,
    mine: Object.keys(m.reactions).find((key) => m.reactions[key]?.includes(myId)),
    items: messageMenuRows(m, { chat, rights, myId, pins }).map(({ action, ...row }) => ({
      ...row,
      onPress: () => runMessageAction(action, m, context),
    })),
    onReact: (key) => {
      // A null key names no emoji, so it isn't added to the recent ones, but it still goes on to
      // `reactInChat`.
      if (key !== null) pushRecentEmoji(key);
      reactInChat(m, key);
    },
    onClose: () => setTarget(null),
  });

  return {
    onMenu: (m, y, preview) => {
      // Closes the quick bar first, so that it doesn't stay open together with the menu.
      quickReactions.current?.close();
      setTarget({ m, y, preview });
    },
    onReact: reactInChat,
    quick: {
      reactions: rights.canReact ? reactions : [],
      limited,
      myId,
      access: JSON.stringify([
        rights.canReact,
        chat.role,
        chat.private_to,
        chat.reactions,
        scopeKey,
      ]),
      onReact: reactInChat,
    },
    menu: target ? menuOf(target) : CLOSED,
    forward: { m: forwarded, fromId: chatId, onClose: () => setForwarded(null) },
  };
}

/**
 * Complete props for a menu without a target. The hook above may use this constant because it
 * reads it only when called, after the module has loaded.
 */
const CLOSED: MessageMenuProps = {
  open: false,
  anchorY: 0,
  side: 'left',
  items: [],
  limited: false,
  onReact: () => undefined,
  onClose: () => undefined,
};

/** Channels show all posts on the left, the user's own too. */
function sideOf(m: MessageRecord, myId: string, isChannel: boolean): 'left' | 'right' {
  // A private message in a channel isn't a post, so the user's own stands on the right there, as
  // in a group. The user's own channel post stands on the left.
  const isPost = isChannel && !isPrivateMessage(m);
  return !isPost && m.sender.id === myId ? 'right' : 'left';
}
