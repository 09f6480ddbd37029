/*
 * Shows a poll inside a message bubble, either as a ballot or with its results. The poll record
 * and the clock decide which of the two it is, and that choice drives the percentages, the
 * verdicts, the bars and what PollFoot offers below. A tap on an option goes to useVote, which
 * holds the choice until the vote is counted; after that the votes in the record take over. The
 * list of voters is mounted only while it is open.
 */
import { memo, use, useState } from 'react';
import { Dimensions, StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import type { MessageRecord, PollOptionId, PollRecord } from '@/lib/records';
import { bubbleColours } from '../common/bubble-colours';
import { SAID } from '../common/said';
import { legible, PicturesWait, Txt, useClockUntil, useReducedMotion } from '../kit';
import { useTheme } from '../kit/look/theme';
import { headline, isOver, percentages } from './poll-rules';
import { PollFoot } from './PollFoot';
import { PollOption, type Verdict } from './PollOption';
import { CORRECT } from './Tick';
import { useVote } from './use-vote';
import { VotersSheet } from './VotersSheet';

interface PollCardProps {
  chatId: string;
  m: MessageRecord;
  mine: boolean;
  /** A temporary copy beside the card, which doesn't animate. */
  isCopy: boolean;
}

/** Contrast of bars and icons. They need less than text. */
const OF_SIGNS = 3;
/** How often a poll's remaining time is updated. */
const CLOCK_MS = 20_000;

/** The question, the options or results, and the actions below them. */
export const PollCard = memo(function PollCard({ m, ...rest }: PollCardProps) {
  // The check stands outside Poll, because Poll calls hooks: returning before them in the same
  // component would change their number between renders.
  return m.poll ? <Poll m={m} poll={m.poll} {...rest} /> : null;
});

function Poll({ chatId, m, poll, mine, isCopy }: PollCardProps & { poll: PollRecord }) {
  const theme = useTheme();
  const { background, ink } = bubbleColours(theme, mine, false);
  // A closed poll passes null instead of an end time, since what it shows no longer depends on the
  // clock.
  const now = useClockUntil(poll.closed ? null : poll.closes_at, CLOCK_MS);
  const isStill = useReducedMotion();
  const isOpening = use(PicturesWait);
  // With reduced motion the bar stands at its full length at once. Otherwise the card itself
  // moves, while a copy waits empty if PicturesWait is true and stands if it is false.
  const bar = isStill || (isCopy && !isOpening) ? 'stands' : isCopy ? 'waits' : 'moves';
  const { ticked, isVoting, choose, send } = useVote(chatId, m);
  const [showsVoters, setShowsVoters] = useState(false);

  const { my_votes: votes, correct } = poll;
  const hasVoted = votes.length > 0;
  // Results also appear when the end time has passed but the record isn't marked as closed yet.
  const hasResults = hasVoted || isOver(poll, now);
  // A message whose seq is null can't be voted on, and its voters can't be opened either.
  const mayVote = !hasResults && m.seq !== null;
  // On the ballot the record holds no votes of the user, so the local ticks are shown instead.
  const chosen = hasResults ? votes : ticked;
  // Matched to the options by index, so both must keep the same order.
  const percents = percentages(poll);

  const verdictOn = (id: PollOptionId): Verdict => {
    // Keeps the ballot from giving the answer away, and covers polls without one.
    if (correct == null || !hasResults) return null;
    // Tested before the user's choice, so that a right choice isn't marked as wrong. If option 2
    // is correct and 1 was chosen, 2 is 'correct', 1 is 'wrong choice' and 3 is 'other'.
    if (id === correct) return 'correct';
    return chosen.includes(id) ? 'wrong choice' : 'other';
  };
  const markOf = (verdict: Verdict): string => {
    // Without a verdict the colour depends only on whose message it is.
    if (verdict === null) return mine ? theme.check : theme.accent;
    return { correct: CORRECT, 'wrong choice': theme.danger, other: theme.ink2 }[verdict];
  };

  // Faded ink on the user's own bubble, a dimmer theme colour on the others.
  const quiet = mine ? { color: ink, style: styles.quiet } : { color: theme.ink2 };
  return (
    <View style={styles.card}>
      <Txt w="bold" size={15.5} color={ink} textFlow="content" {...SAID}>
        {m.text}
      </Txt>
      <Txt size={12.5} {...quiet}>
        {headline(poll, now)}
      </Txt>
      <View accessibilityLabel={m.text} role="group">
        {poll.options.map((option, index) => {
          const verdict = verdictOn(option.id);
          return (
            <PollOption
              key={option.id}
              option={option}
              percent={hasResults ? (percents[index] ?? 0) : null}
              count={!hasResults && poll.revealed ? (option.votes ?? null) : null}
              isChosen={chosen.includes(option.id)}
              verdict={verdict}
              multiple={poll.multiple}
              ink={ink}
              mark={legible(markOf(verdict), background, OF_SIGNS)}
              bar={bar}
              onPress={mayVote ? () => choose(option.id) : undefined}
            />
          );
        })}
      </View>
      {poll.quiz && hasVoted && !!poll.explanation && (
        <Explanation isRight={votes[0] === correct} ink={ink}>
          {poll.explanation}
        </Explanation>
      )}
      <PollFoot
        poll={poll}
        hasResults={hasResults}
        vote={mayVote && poll.multiple ? { isReady: ticked.length > 0, isVoting, send } : null}
        quiet={quiet}
        link={legible(mine ? theme.mineLink : theme.accent, background)}
        onVoters={() => setShowsVoters(true)}
      />
      {showsVoters && m.seq !== null && (
        <VotersSheet
          chatId={chatId}
          seq={m.seq}
          question={m.text}
          onClose={() => setShowsVoters(false)}
        />
      )}
    </View>
  );
}

/**
 * Shown only to those who voted. The caller judges by the first vote alone, which is enough
 * because a quiz takes a single choice.
 */
function Explanation({
  isRight,
  ink,
  children,
}: {
  isRight: boolean;
  ink: string;
  children: string;
}) {
  return (
    <View style={[styles.box, isRight ? styles.right : styles.wrong]}>
      <Txt w="bold" size={13} color={ink}>
        {t(isRight ? 'Poll.correctAnswerPoll' : 'Poll.incorrectAnswerPoll')}
      </Txt>
      <Txt size={13.5} color={ink} textFlow="content">
        {children}
      </Txt>
    </View>
  );
}

/**
 * Measured once, when the module loads. A window 400 wide gives 304, and one of 500 would give 380
 * and is held at 320.
 */
export const POLL_WIDTH = Math.min(320, Math.round(0.76 * Dimensions.get('window').width));

const styles = StyleSheet.create({
  card: { width: POLL_WIDTH, maxWidth: '100%' },
  quiet: { opacity: 0.7 },
  box: { borderRadius: 10, paddingHorizontal: 10, paddingVertical: 8, marginTop: 8 },
  right: { backgroundColor: 'rgba(63,163,77,0.16)' },
  wrong: { backgroundColor: 'rgba(214,69,65,0.16)' },
});
