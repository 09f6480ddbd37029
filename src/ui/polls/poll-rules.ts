/** What a poll shows at a given time. */
import { t } from '@/i18n';
import { countLabel } from '@/i18n/format';
import type { PollRecord } from '@/lib/records';

const MINUTE = 60_000;

/** It may be over before the server has said so. */
export const isOver = ({ closed, closes_at: end }: PollRecord, now: number): boolean =>
  closed || (!!end && now >= end);

/**
 * The options' shares of the votes in whole percent. With one vote for each person they add up to
 * 100: what rounding down leaves over goes to the options that lost most by it.
 */
export function percentages({ options, total, multiple }: PollRecord): number[] {
  const counts = options.map(({ votes }) => votes ?? 0);
  if (!total) return counts.map(() => 0);
  if (multiple) return counts.map((count) => Math.round((count * 100) / total));
  // In whole numbers, so that equal remainders are equal.
  const lost = counts.map((count) => (count * 100) % total);
  const percents = counts.map((count, i) => (count * 100 - lost[i]!) / total);
  let rest = 100 - percents.reduce((sum, percent) => sum + percent, 0);
  const byLoss = counts.map((_, i) => i).sort((a, b) => lost[b]! - lost[a]!);
  for (const i of byLoss) {
    if (rest <= 0) break;
    if (counts[i] === 0) continue;
    percents[i]! += 1;
    rest -= 1;
  }
  return percents;
}

/** Rounded up from unit to unit, so that a poll never ends earlier than it says. */
export function timeLeft(ms: number): string {
  const minutes = Math.ceil(ms / MINUTE);
  if (minutes < 60) return countLabel(minutes, 'minute');
  const hours = Math.ceil(minutes / 60);
  return hours < 24 ? countLabel(hours, 'hour') : countLabel(Math.ceil(hours / 24), 'day');
}

function kindOf({ quiz, anonymous }: PollRecord): string {
  if (quiz) return t(anonymous ? 'Poll.anonymousQuizPoll' : 'Poll.publicQuizPoll');
  return t(anonymous ? 'poll.anonymousPollNew' : 'Poll.publicPollPoll');
}

function stateOf(poll: PollRecord, now: number): string | null {
  if (isOver(poll, now)) return t('admin.endedAds');
  if (poll.closes_at) return t('date.timeRemaining', { duration: timeLeft(poll.closes_at - now) });
  return poll.multiple ? t('poll.multipleChoicesNew') : null;
}

/** The kind of poll, and its state. */
export const headline = (poll: PollRecord, now: number): string =>
  [kindOf(poll), stateOf(poll, now)].filter((part) => part !== null).join(' · ');

export const votesText = (votes: number): string => countLabel(votes, 'votes');
