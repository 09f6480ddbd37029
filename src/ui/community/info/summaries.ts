/** Short texts about a community's settings, shown in the rows that open them. */
import { formatNumber, t, type TextKey } from '@/i18n';
import type { ChatRecord, MemberPermissions, Visibility } from '@/lib/records';

/**
 * The order inside an entry matters: visibilitySummary compares the first part and takes the
 * second as the title. The third is the longer explanation.
 */
export const VISIBILITIES: readonly (readonly [Visibility, title: TextKey, sub: TextKey])[] = [
  ['public', 'chat.info.anyoneId', 'chat.info.appearsInSearchAndAnyoneCanJoinId'],
  ['request', 'chat.info.adminApprovalId', 'chat.info.appearsInSearchAndYouReceiveAId'],
  ['private', 'chat.info.inviteOnlyId', 'chat.info.hiddenFromSearchId'],
];

/**
 * Gives undefined for a visibility that isn't in the table, so the row has no text instead of a
 * wrong one.
 */
export function visibilitySummary({ visibility }: ChatRecord): string | undefined {
  const title = VISIBILITIES.find(([one]) => one === visibility)?.[1];
  return title && t(title);
}

/**
 * A chat without `reactions`, or with a mode other than "none" and "some", counts as allowing all
 * of them.
 */
export function reactionSummary({ reactions }: ChatRecord): string {
  if (reactions?.mode === 'none') return t('chat.info.offId');
  if (reactions?.mode !== 'some') return t('chats.all');
  return t('chat.info.allowedId', { length: formatNumber(reactions.allowed.length) });
}

/** The members' permissions if the server sends none. */
const USUAL: MemberPermissions = {
  text: true,
  media: true,
  invite: false,
  links: true,
  polls: true,
};

/** How many of the permissions are given, such as "3/5". */
export function permissionSummary(chat: ChatRecord): string | undefined {
  if (chat.format === 'channel') return undefined;
  const perms = chat.member_perms ?? USUAL;
  const given = [perms.text, perms.media, perms.links, perms.polls];
  // Invitations count only outside academies and private chats, which changes the total too. With
  // the usual permissions, a public chat without an academy gives "4/5" and a private one "4/4".
  if (!chat.academy_id && chat.visibility !== 'private') given.push(perms.invite);
  return `${given.filter(Boolean).length}/${given.length}`;
}

export function permissionNotes({ slow_mode, hide_members, auto_delete }: ChatRecord): string {
  // A setting that is off leaves a falsy entry, which the filter drops. If none is left, the
  // joined text is empty and the general description takes its place.
  const notes = [
    slow_mode && t('chat.info.slowModeOnId'),
    hide_members && t('chat.info.membersHiddenId'),
    auto_delete && t('chat.info.autoDeleteId'),
  ];
  return (
    notes.filter(Boolean).join(' · ') || t('chat.info.messagingMediaSlowModeAndBannedMembersId')
  );
}

/**
 * The key may be undefined so that a chat without `signals_who` can be looked up. It finds nothing
 * and gets the text for admins.
 */
const SIGNAL_POSTERS = new Map<string | undefined, TextKey>([
  ['owner', 'chat.info.onlyICanPublishId'],
  ['everyone', 'chat.info.everyoneCanPublishId'],
  ['list', 'chat.info.selectedPeopleOnlyId'],
]);

export const signalSummary = ({ signals, signals_who }: ChatRecord): string =>
  t(
    signals
      ? (SIGNAL_POSTERS.get(signals_who) ?? 'chat.info.onlyAdminsCanPublishId')
      : 'chat.info.offId',
  );
