/*
 * Turns an audit event into what the log shows: an icon, a sentence, whether the event is grave,
 * and the number of the message it can open. The kind selects the icon and the sentence from a
 * table, and the sentence is filled with the actor, the target and a subject that depends on the
 * kind. Kinds and settings that the tables don't list still produce an entry, with their raw names
 * in it.
 */
import { t, type TextKey } from '@/i18n';
import { inOnePiece, labelled } from '@/i18n/format';
import { localizeDisplayName } from '@/i18n/server';
import type { AuditDetail, AuditEventRecord, AuditKind } from '@/lib/records';
import type { IconName } from '../../kit';

/**
 * Keyed by `kind` in the detail, not by the kind of the event. The tables hold text keys rather
 * than texts, so translation happens when an entry is described, not when the module loads.
 */
const ITEMS = new Map<string, TextKey>([
  ['text', 'chat.audit.message'],
  ['image', 'admin.chat.image'],
  ['video', 'admin.chat.videoId'],
  ['voice', 'chat.voiceMessage'],
  ['file', 'admin.chat.fileId'],
  ['gif', 'admin.chat.gifId'],
  ['sticker', 'admin.chat.stickerId'],
  ['poll', 'admin.chat.pollId'],
  ['signal', 'admin.chat.signalId'],
  ['lesson', 'chat.audit.lessonLinkId'],
  ['promo', 'chat.audit.communityPromotionId'],
]);

/**
 * Keyed by the property names in the detail of a settings event.
 */
const SETTINGS = new Map<string, TextKey>([
  ['reactions', 'chat.audit.reactionsId'],
  ['member_perms', 'chat.audit.memberPermissionsId'],
  ['slow_mode', 'chat.audit.slowModeId'],
  ['hide_members', 'chat.audit.hideMembersId'],
  ['auto_delete', 'chat.audit.autoDeleteId'],
  ['no_screenshots', 'chat.audit.preventScreenshotsId'],
  ['no_save', 'chat.audit.preventSavingAndSharingId'],
  ['emoji_mode', 'chat.audit.customEmojiId'],
  ['ads_allowed', 'settings.adsSettings'],
  ['reports_scope', 'chat.audit.reportDestinationId'],
  ['filters', 'chat.audit.filtersId'],
  ['signals', 'chat.audit.signalsId'],
]);

/**
 * An item whose kind is missing or unlisted is called a message.
 */
const itemName = ({ kind }: AuditDetail): string =>
  t(ITEMS.get(kind ?? '') ?? 'chat.audit.message');

/**
 * Names the changed settings by the keys of the detail; their values aren't used. An unlisted key
 * appears as it was sent. An empty detail joins to an empty text, and `||` then puts a general
 * word in its place.
 */
const settingNames = (detail: AuditDetail): string =>
  Object.keys(detail)
    .map((setting) => {
      const key = SETTINGS.get(setting);
      return key ? t(key) : setting;
    })
    .join(t('chat.audit.andId')) || t('_layout.settingsLayout');

type Look = readonly [icon: IconName, sentence: TextKey, weight?: 'grave'];

/**
 * `satisfies` makes the compiler demand a look for each AuditKind, so a new kind can't be
 * forgotten here.
 */
const LOOKS = {
  edit: ['edit', 'chat.audit.editedTheirMessageId'],
  delete: ['trash', 'chat.audit.deletedAnItemFromId', 'grave'],
  delete_own: ['trash', 'chat.audit.deletedTheirOwnItemId'],
  pin: ['pin', 'chat.audit.pinnedAMessageId'],
  unpin: ['pin', 'chat.audit.unpinnedAMessageId'],
  ban: ['block', 'chat.audit.bannedFromTheCommunityId', 'grave'],
  unban: ['check', 'chat.audit.liftedTheBanOnId'],
  mute: ['lock', 'chat.audit.mutedId', 'grave'],
  unmute: ['check', 'chat.audit.unmutedId'],
  promote: ['shield', 'chat.audit.madeAnAdminId'],
  demote: ['user', 'chat.audit.removedAsAnAdminId'],
  leave: ['logout', 'chat.audit.leftTheCommunityId'],
  room_start: ['mic', 'chat.audit.startedVoiceRoom'],
  promo: ['megaphone', 'chat.audit.promotedId'],
  emoji_add: ['smile', 'chat.audit.addedTheEmojiId'],
  settings: ['settings', 'chat.audit.changedId'],
} as const satisfies Record<AuditKind, Look>;

/**
 * Fills `arg2` of the sentence. Kinds that concern no item, such as a ban, get an item name too;
 * it shows only if their sentence has a place for it.
 */
const subjectOf = (kind: AuditKind, detail: AuditDetail): string => {
  if (kind === 'settings') return settingNames(detail);
  return kind === 'emoji_add' ? (detail.name ?? '') : itemName(detail);
};

/** An entry as a sentence. */
export function describeEntry({ kind, actor, target, detail }: AuditEventRecord) {
  const who = inOnePiece(localizeDisplayName(actor.name));
  // The types promise a look for each kind, but the value is only known at run time.
  // `Object.hasOwn` also keeps inherited names such as "toString" from passing as a look.
  if (!Object.hasOwn(LOOKS, kind)) {
    return { icon: 'info', text: labelled(who, kind), isGrave: false } as const;
  }
  // The type annotation is needed to read three elements, because the looks without a weight are
  // tuples of two.
  const [icon, sentence, weight]: Look = LOOKS[kind];
  const tg = target ? inOnePiece(localizeDisplayName(target.name)) : t('explore.memberExplore');
  const text = t(sentence, { who, tg, arg2: subjectOf(kind, detail ?? {}) });
  return { icon, text, isGrave: weight === 'grave' };
}

/** The number of the entry's message. A deleted one can't be opened. */
export const messageOf = ({ kind, detail }: AuditEventRecord): number | undefined =>
  kind === 'delete' || kind === 'delete_own' ? undefined : (detail?.seq ?? undefined);
