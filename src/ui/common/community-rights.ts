import { canLinkBrandChat } from '@/i18n/community';
import { OFFICIAL_CHAT } from '@/lib/brand';
import { useFeature, usePlatformStaff } from '@/lib/features';
import { canReviewPrivateRequests, isPrivateMessagingGroup } from '@/lib/private-requests';
import type { ChatRecord } from '@/lib/records';
import { isTeam, may } from '@/lib/rights';
import { useStore } from '@/lib/store';

interface Viewer {
  id?: string;
  isPlatformAdmin: boolean;
  /** The feature switch for paid communities. */
  hasPayments: boolean;
}

/**
 * What a user may see and do in a chat's info and management screens. Computed on each render, so
 * that a revoked right takes effect at once. The server checks them as well.
 */
export function communityRights(chat: ChatRecord, viewer: Viewer) {
  const isOwner = chat.role === 'owner';
  const isOfTeam = isTeam(chat);
  const isMember = !!chat.role;
  const isCommunity = chat.kind === 'group' || chat.kind === 'community';
  const isRestricted = !!chat.parent || chat.kind === 'support';
  const isMessagingGroup = isPrivateMessagingGroup(chat);
  const canReview = canReviewPrivateRequests(chat);
  const canEditInfo = may(chat, 'edit_info');
  const canEditProfile = canEditInfo && chat.kind !== 'saved';
  const canApprove = may(chat, 'approve');
  const canWriteToTeam = isMessagingGroup && chat.role === 'member' && !!chat.private_chat;
  const canDelete = isOwner && chat.kind !== 'saved' && chat.id !== OFFICIAL_CHAT;
  const canRunCommunity = isOwner && isCommunity;
  const { room } = chat;
  const canEnterRoom = room?.live ? !room.banned?.includes(viewer.id ?? '') : isOwner && !room;

  return {
    isOwner,
    isTeam: isOfTeam,
    isMember,
    isCommunity,
    /** The chat belongs to another one or is a support chat: it has a card of its own. */
    isRestricted,
    isJoined: isCommunity && !isRestricted && isMember,
    isMessagingGroup,
    canReview,
    canEditInfo,
    canEditProfile,
    canManage: canEditProfile || (isCommunity && (isOfTeam || viewer.isPlatformAdmin)),
    canApprove,
    canSetJoinForm: canApprove && isCommunity,
    canShareLink: isCommunity && isMember && chat.visibility !== 'private',
    hasPrivateMessaging:
      isMessagingGroup &&
      (isOwner || (isMember && !!chat.updates_channel_id) || canReview || canWriteToTeam),
    canWriteToTeam,
    canOpenUpdates: isMessagingGroup && isMember && !!chat.updates_channel_id,
    canDelete,
    canTransfer: canDelete && isCommunity,
    canLeave: isCommunity && isMember && !isOwner,
    canUseVoice: isCommunity && isMember && canEnterRoom,
    canPost:
      isCommunity &&
      isMember &&
      (chat.can_post ?? (chat.format !== 'channel' || may(chat, 'post'))),
    /** Members, log, statistics, invite links, security. */
    canRunTeamTools: isOfTeam && isCommunity,
    /** Filters, integrations, signals, the support bot. */
    canRunCommunity,
    canSellMembership: canRunCommunity && viewer.hasPayments,
    canLinkCompany: canLinkBrandChat(chat, chat.brand?.id ?? ''),
    canHideIdentity: isCommunity && chat.role === 'member',
    canReport: isCommunity,
    canSetAccessRules: isCommunity && viewer.isPlatformAdmin,
  };
}

export type CommunityRights = ReturnType<typeof communityRights>;

/** The signed-in user's rights in a chat; null while the store doesn't know it. */
export function useCommunityRights(chatId: string): CommunityRights | null {
  const chat = useStore(({ chats }) => chats[chatId]);
  const id = useStore(({ me }) => me?.id);
  const isPlatformAdmin = usePlatformStaff();
  const hasPayments = useFeature('payments');
  return chat ? communityRights(chat, { id, isPlatformAdmin, hasPayments }) : null;
}
