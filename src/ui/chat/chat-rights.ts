import { isPrivateStaff, isProtectedChat } from '@/lib/private-messages';
import { isSupportClosed } from '@/lib/private-requests/rules';
import { canReactInChat } from '@/lib/reaction-rules';
import type { ChatRecord } from '@/lib/records';

/** What the user may do in a chat, and what kind of chat it is to them. Worked out anew from each record. */
export function chatRights(chat: ChatRecord, now: number) {
  const { support, reactions, member_perms: perms } = chat;
  const isStaff = chat.role === 'owner' || chat.role === 'admin';
  const isChannel = chat.format === 'channel';
  const protectedContent = isProtectedChat(chat, chat.id);
  const plain = chat.kind === 'saved';
  const supportClosed = !!support && isSupportClosed(support, now);
  return {
    isStaff,
    isChannel,
    isGroup: !isChannel && !support,
    /** Nothing of it stays on the device. */
    protectedContent,
    lockedContent: !!chat.locked_content,
    /** The user's saved messages. */
    plain,
    supportClosed,
    canSend: (chat.can_post ?? !!chat.role) && !supportClosed,
    /** May advertise other communities here. */
    canPromote: isStaff && !plain && !protectedContent && !!chat.my_perms?.includes('post'),
    canReact: canReactInChat(chat, supportClosed),
    /** Only these reactions; undefined for the usual ones. */
    allowedReactions:
      reactions?.mode === 'none' ? [] : reactions?.mode === 'some' ? reactions.allowed : undefined,
    isCaptureProtected: !!chat.no_screenshots && chat.role === 'member',
    composer: {
      isChannel,
      isStaff,
      isMember: !!chat.role,
      muted: chat.muted,
      mutedUntil: chat.muted_until ?? null,
      richMedia: isStaff || (!chat.academy_id && perms?.media !== false),
      writeBanned: !!chat.write_banned,
      textOff: !isStaff && perms?.text === false,
      mediaOff: !isStaff && perms?.media === false,
      pollsOff: !isStaff && perms?.polls === false,
      slow: isStaff || plain ? 0 : (chat.slow_mode ?? 0),
      plain,
      restricted: protectedContent,
      privateTo: chat.private_to ?? 'staff',
      privateToggle:
        !protectedContent && !isChannel && !plain && !!chat.private_msg && !isPrivateStaff(chat),
    },
  } as const;
}

export type ChatRights = ReturnType<typeof chatRights>;
