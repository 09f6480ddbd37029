import { memo, use, useEffect, useState } from 'react';
import { ActivityIndicator, Dimensions, StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import type { MessageRecord, PollRecord } from '@/lib/records';
import { legible, PicturesWait, Press, Txt, useReducedMotion } from '../kit';
import { bubbleColours } from '../message/bubble-colours';
import { LRM, useTheme } from '../theme';
import { headline, isOver, percentages, votesText } from './poll-rules';
import { PollOption } from './PollOption';
import { CORRECT } from './Tick';
import { useVote } from './use-vote';
import { VotersSheet } from './VotersSheet';

interface PollCardProps {
  chatId: string;
  m: MessageRecord;
  mine: boolean;
  /** Drawn beside the card itself, for a moment: nothing in it moves. */
  isCopy: boolean;
}

/** Bars and signs are told apart more easily than letters. */
const OF_SIGNS = 3;
const CLOCK_MS = 20_000;

/** The question, the ballot or the results, and below them what can be done. */
export const PollCard = memo(function PollCard({ m, ...rest }: PollCardProps) {
  return m.poll ? <Poll m={m} poll={m.poll} {...rest} /> : null;
});

function Poll({ chatId, m, poll, mine, isCopy }: PollCardProps & { poll: PollRecord }) {
  const theme = useTheme();
  const { background, ink } = bubbleColours(theme, mine, false);
  const now = useNow(poll);
  const isStill = useReducedMotion();
  const isOpening = use(PicturesWait);
  const bar = isStill || (isCopy && !isOpening) ? 'stands' : isCopy ? 'waits' : 'moves';
  const { ticked, isVoting, choose, send } = useVote(chatId, m);
  const [showsVoters, setShowsVoters] = useState(false);

  const { my_votes: votes, correct, multiple, total } = poll;
  const hasVoted = votes.length > 0;
  const hasResults = hasVoted || isOver(poll, now);
  const mayVote = !hasResults && m.seq !== null;
  const percents = percentages(poll);
  const accent = mine ? theme.check : theme.accent;

  const optionOf = (option: PollRecord['options'][number], index: number) => {
    const isChosen = votes.includes(option.id) || (!hasVoted && ticked.includes(option.id));
    const isCorrect = correct === option.id;
    const verdict = isCorrect ? 'correct' : correct && isChosen ? 'wrong choice' : null;
    const mark = !correct
      ? accent
      : { correct: CORRECT, 'wrong choice': theme.danger, none: theme.ink2 }[verdict ?? 'none'];
    return (
      <PollOption
        key={option.id}
        option={option}
        percent={hasResults ? (percents[index] ?? 0) : null}
        isChosen={isChosen}
        verdict={hasResults ? verdict : null}
        multiple={multiple}
        count={!hasResults && poll.revealed ? (option.votes ?? null) : null}
        ink={ink}
        mark={legible(mark, background, OF_SIGNS)}
        bar={bar}
        onPress={mayVote ? () => choose(option.id) : undefined}
      />
    );
  };

  const quiet = mine ? { color: ink, style: styles.quiet } : { color: theme.ink2 };
  const link = legible(mine ? theme.mineLink : theme.accent, background);
  return (
    <View style={styles.card}>
      <Txt w="bold" size={15.5} color={ink} textFlow="content">
        {m.text}
      </Txt>
      <Txt size={12.5} {...quiet}>
        {headline(poll, now)}
      </Txt>
      <View accessibilityLabel={m.text} role="group">
        {poll.options.map(optionOf)}
      </View>
      {poll.quiz && hasVoted && !!poll.explanation && (
        <Explanation isRight={votes[0] === correct} ink={ink}>
          {poll.explanation}
        </Explanation>
      )}
      <View style={styles.foot}>
        {multiple && mayVote ? (
          <Press
            accessibilityState={{ busy: isVoting }}
            disabled={ticked.length === 0 || isVoting}
            onPress={send}
            style={styles.action}
          >
            {isVoting ? (
              <ActivityIndicator size="small" color={link} />
            ) : (
              <Txt w="bold" color={link} center>
                {t('Poll.votePoll')}
              </Txt>
            )}
          </Press>
        ) : poll.anonymous || !hasResults || total === 0 ? (
          <Txt size={12.5} center {...quiet}>
            {votesText(total)}
          </Txt>
        ) : (
          <Press onPress={() => setShowsVoters(true)} style={styles.action}>
            <Txt w="bold" size={14} color={link} center>
              {`${t('Poll.viewVotersPoll')}${LRM}${total})`}
            </Txt>
          </Press>
        )}
      </View>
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

/** The time, as long as the poll is to end by itself. */
function useNow({ closes_at: end, closed }: PollRecord): number {
  const [now, setNow] = useState(Date.now);
  const isRunning = !closed && (end ?? 0) > 0;
  useEffect(() => {
    if (!isRunning) return undefined;
    const timer = setInterval(() => setNow(Date.now()), CLOCK_MS);
    return () => clearInterval(timer);
  }, [isRunning]);
  return now;
}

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

export const POLL_WIDTH = Math.min(320, Math.round(0.76 * Dimensions.get('window').width));

const styles = StyleSheet.create({
  card: { width: POLL_WIDTH, maxWidth: '100%' },
  quiet: { opacity: 0.7 },
  box: { borderRadius: 10, paddingHorizontal: 10, paddingVertical: 8, marginTop: 8 },
  right: { backgroundColor: 'rgba(63,163,77,0.16)' },
  wrong: { backgroundColor: 'rgba(214,69,65,0.16)' },
  foot: { minHeight: 40, justifyContent: 'center' },
  action: { minHeight: 40, justifyContent: 'center' },
});
