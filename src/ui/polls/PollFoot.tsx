/*
 * Draws the line that closes a poll card, in one of three forms. A given vote comes first and
 * makes a button, which is disabled until something is ticked and while the vote is being sent.
 * Otherwise the number of votes is shown, as a link if the voters can be listed.
 */
import { ActivityIndicator, StyleSheet, type TextStyle, View } from 'react-native';
import { formatNumber, t } from '@/i18n';
import { LRM } from '@/i18n/text';
import type { PollRecord } from '@/lib/records';
import { Press, Txt } from '../kit';
import { votesText } from './poll-rules';

interface PollFootProps {
  poll: PollRecord;
  hasResults: boolean;
  /** Sends the choice if several options can be chosen. */
  vote: { isReady: boolean; isVoting: boolean; send: () => void } | null;
  quiet: { color: string; style?: TextStyle };
  link: string;
  onVoters: () => void;
}

/** The line below the options: the vote button, the number of votes, or a link to the voters. */
export function PollFoot({ poll, hasResults, vote, quiet, link, onVoters }: PollFootProps) {
  const { total, anonymous } = poll;
  if (vote) {
    return (
      <Press
        accessibilityLabel={t('Poll.votePoll')}
        accessibilityState={{ busy: vote.isVoting }}
        disabled={!vote.isReady || vote.isVoting}
        onPress={vote.send}
        style={styles.foot}
      >
        {vote.isVoting ? (
          <ActivityIndicator size="small" color={link} />
        ) : (
          <Txt w="bold" color={link} center>
            {t('Poll.votePoll')}
          </Txt>
        )}
      </Press>
    );
  }
  // Plain text where there is no list to open. A public poll with 5 votes shows its count on the
  // ballot and becomes a link once the results appear.
  if (anonymous || !hasResults || total === 0) {
    return (
      <View style={styles.foot}>
        <Txt size={12.5} center {...quiet}>
          {votesText(total)}
        </Txt>
      </View>
    );
  }
  return (
    <Press onPress={onVoters} style={styles.foot}>
      <Txt w="bold" size={14} color={link} center>
        {`${t('Poll.viewVotersPoll')}${LRM}${formatNumber(total)})`}
      </Txt>
    </Press>
  );
}

/**
 * One minimum height for all three forms, so that the card hardly moves when one replaces another.
 */
const styles = StyleSheet.create({ foot: { minHeight: 40, justifyContent: 'center' } });
