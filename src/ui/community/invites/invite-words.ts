/** What is said about an invite link. */
import { formatNumber, t } from '@/i18n';
import { LRM } from '@/i18n/text';
import type { InviteRecord, InviteState } from '@/lib/records';

const HOUR_MS = 3_600_000;

const people = (n: number): string => {
  if (n === 1) return t('chat.info.1PersonId');
  if (n === 2) return t('chat.invites.2PeopleId');
  return t(n <= 10 ? 'chat.invites.peopleId' : 'chat.invites.people', { LRM, n: formatNumber(n) });
};

const hours = (h: number): string => {
  if (h === 1) return t('chat.info.1HourId');
  if (h === 2) return t('chat.invites.2HoursId');
  return t(h <= 10 ? 'chat.invites.hoursId' : 'chat.invites.hours', { LRM, h });
};

const days = (d: number): string => {
  if (d === 1) return t('chat.invites.1DayId');
  if (d === 2) return t('chat.invites.2DaysId');
  return t(d <= 10 ? 'chat.invites.daysId' : 'chat.invites.days', { LRM, d });
};

/** Rounded up: a link lives at least as long as is said. */
function timeLeft({ expires_at: end, state }: InviteRecord, now: number): string {
  if (end === null) return t('chat.invites.noExpirationId');
  if (state === 'expired' || (state !== 'active' && end <= now)) return t('admin.endedAds');
  const left = Math.max(1, Math.ceil((end - now) / HOUR_MS));
  return t('chat.invites.timeLeftId', {
    arg1: left < 24 ? hours(left) : days(Math.ceil(left / 24)),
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

const STATES = {
  expired: 'admin.endedAds',
  full: 'chat.invites.usageLimitReachedId',
  revoked: 'chat.invites.revokedId',
} as const;

/** Why a link lets nobody in any more; null while it does. */
export const inviteEnd = (state: InviteState): string | null =>
  state === 'active' ? null : t(STATES[state]);
