/*
 * Works out from a chat record and the time what the user may do in the chat, with a nested part
 * for the composer. It keeps nothing between calls, so whether a support chat is closed holds only
 * for the `now` that was passed.
 */
import { isPrivateStaff, isProtectedChat } from '@/lib/private-messages';
import { isSupportClosed } from '@/lib/private-requests/rules';
import { canReactInChat } from '@/lib/reaction-rules';
import type { ChatRecord } from '@/lib/records';
import { isTeam, may } from '@/lib/rights';

/** The user's rights in a chat, and the chat's kind. */
export function conversationRights(chat: ChatRecord, now: number) {
  // Missing `member_perms` forbid nothing, because only an explicit false counts below: `{ media:
  // false }` turns off media and leaves text and polls on. The team is exempt from them.
  const { support, reactions, member_perms: perms } = chat;
  const isOfTeam = isTeam(chat);
  const isChannel = chat.format === 'channel';
  const protectedContent = isProtectedChat(chat, chat.id);
  const plain = chat.kind === 'saved';
  // Overrides the right to post: `can_post` decides if it is set, even to false, and otherwise
  // having a role is enough, but neither helps once support is closed.
  const supportClosed = !!support && isSupportClosed(support, now);
  return {
    isTeam: isOfTeam,
    isChannel,
    isGroup: !isChannel && !support,
    /** The chat leaves no history on the device. */
    protectedContent,
    lockedContent: !!chat.locked_content,
    /** The user's saved messages. */
    plain,
    supportClosed,
    canSend: (chat.can_post ?? !!chat.role) && !supportClosed,
    /** May advertise other communities here. */
    canPromote: !plain && !protectedContent && may(chat, 'post'),
    canReact: canReactInChat(chat, supportClosed),
    /** Only these reactions; undefined for the usual ones. */
    allowedReactions:
      reactions?.mode === 'none' ? [] : reactions?.mode === 'some' ? reactions.allowed : undefined,
    isCaptureProtected: !!chat.no_screenshots && chat.role === 'member',
    composer: {
      isChannel,
      isTeam: isOfTeam,
      isMember: !!chat.role,
      muted: chat.muted,
      mutedUntil: chat.muted_until ?? null,
      richMedia: isOfTeam || (!chat.academy_id && perms?.media !== false),
      writeBanned: !!chat.write_banned,
      textOff: !isOfTeam && perms?.text === false,
      mediaOff: !isOfTeam && perms?.media === false,
      pollsOff: !isOfTeam && perms?.polls === false,
      slow: isOfTeam || plain ? 0 : (chat.slow_mode ?? 0),
      plain,
      restricted: protectedContent,
      privateTo: chat.private_to ?? 'staff',
      privateToggle:
        !protectedContent && !isChannel && !plain && !!chat.private_msg && !isPrivateStaff(chat),
    },
  } as const;
}

/**
 * Follows the object returned above, so a field added there appears here too, as readonly.
 */
export type ConversationRights = ReturnType<typeof conversationRights>;
