/** The texts about an invite link. */
import { formatNumber, t, tDynamic, type TextKey } from '@/i18n';
import { countLabel } from '@/i18n/format';
import { LRM } from '@/i18n/text';
import type { InviteRecord, InviteState } from '@/lib/records';

const HOUR_MS = 3_600_000;

const people = (n: number): string => {
  if (n === 1) return t('chat.info.1PersonId');
  if (n === 2) return t('chat.invites.2PeopleId');
  return t(n <= 10 ? 'chat.invites.peopleId' : 'chat.invites.people', { LRM, n: formatNumber(n) });
};

/** Rounded up: to the next hour or day. */
function timeLeft({ expires_at: end, state }: InviteRecord, now: number): string {
  if (end === null) return t('chat.invites.noExpirationId');
  if (state === 'expired' || (state !== 'active' && end <= now)) return t('admin.endedAds');
  const left = Math.max(1, Math.ceil((end - now) / HOUR_MS));
  return t('chat.invites.timeLeftId', {
    arg1: left < 24 ? countLabel(left, 'hour') : countLabel(Math.ceil(left / 24), 'day'),
  });
}

/** "1 of 5 · Time left: 2 days · Approval required". `now` is when the links were loaded. */
export function inviteSummary(invite: InviteRecord, now: number): string {
  const { uses, max_uses, needs_approval } = invite;
  const used =
    max_uses === null
      ? t('chat.invites.joinedId', { arg1: people(uses) })
      : t('chat.invites.ofId', {
          LRM,
          uses: formatNumber(uses),
          arg3: LRM,
          max_uses: formatNumber(max_uses),
        });
  const approval = needs_approval ? t('academy.approvalRequiredHandle') : '';
  return `${used} · ${timeLeft(invite, now)}${approval}`;
}

export const inviteName = ({ label, email_locked }: InviteRecord): string =>
  label || t(email_locked ? 'chat.invites.linkForASpecificPersonId' : 'chat.invites.inviteLinkId');

const STATES = new Map<string, TextKey>([
  ['expired', 'admin.endedAds'],
  ['full', 'chat.invites.usageLimitReachedId'],
  ['revoked', 'chat.invites.revokedId'],
]);

/** Why a link no longer works; null if it does. An unknown reason is shown as it was sent. */
export const inviteEnd = (state: InviteState): string | null =>
  state === 'active' ? null : tDynamic(STATES.get(state) ?? state);
