/*
 * Shows a row with the number of waiting requests in all groups, for users who review in at least
 * one. The counts start from those stored last and are then kept up to date by `useRequestCounts`;
 * new ones are stored for the next start. The row is open only while the total is above zero.
 */
import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { formatNumber, t } from '@/i18n';
import { kvGet, kvSet } from '@/lib/db';
import { router } from '@/lib/navigation';
import { useCalmStore } from '@/lib/store';
import { GrowIn, Icon, Pill, Press, Txt, underWhite } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { hasReviewerGroup } from '../inbox/lists';
import { type RequestCounts, totalOf, useRequestCounts } from './use-request-counts';

/** Above the chat list, for users who review requests. */
export function GlobalPrivateRequestsRow() {
  const account = useCalmStore(({ me }) => me?.id);
  const mayReview = useCalmStore(({ chats }) => hasReviewerGroup(chats));
  // The key gives each account its own state, so counts held for one aren't carried over to the
  // next.
  return mayReview && account !== undefined ? <GlobalRequestsShortcut key={account} /> : null;
}

const COUNTS_KEY = 'requestCounts';

/**
 * Shows the number of waiting requests in all groups. The last counts are stored, so that the row
 * shows at once after the next start.
 */
export function GlobalRequestsShortcut() {
  const theme = useTheme();
  // Read once, on mounting. The object has to stay the same one, as the effect below compares with
  // it; with nothing stored it is empty.
  const [known] = useState(() => kvGet<RequestCounts>(COUNTS_KEY) ?? {});
  // No group is given, which asks for the counts of all groups.
  const counts = useRequestCounts(undefined, known);
  const total = totalOf(counts);
  useEffect(() => {
    // Compares the objects, not their content: what was just read isn't written back, while a new
    // object is stored even if its numbers are equal.
    if (counts !== known) kvSet(COUNTS_KEY, counts);
  }, [counts, known]);

  const title = t('privateRequests.title');
  // Used for the pill and for the spoken label, so both give the same number. `GrowIn` also learns
  // whether the stored total was above zero: with 3 stored, the row is there from the start and is
  // marked as still.
  const count = formatNumber(total);
  return (
    <GrowIn isStill={totalOf(known) > 0} isOpen={total > 0}>
      <Press
        haptic={false}
        accessibilityLabel={t('privateRequests.tabCount', { tab: title, count })}
        onPress={() => router.push('/private-requests')}
        style={[styles.row, { backgroundColor: theme.surface2, borderBottomColor: theme.line }]}
      >
        <Icon name="folder" color={theme.ink2} />
        <Txt w="bold" size={16} style={styles.title}>
          {title}
        </Txt>
        <Pill text={count} color={theme.accentInk} bg={underWhite(theme, theme.accent)} />
        <Icon name="next" size={18} color={theme.ink3} />
      </Press>
    </GrowIn>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 58,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingHorizontal: 16,
    paddingVertical: 8,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  title: { flex: 1, minWidth: 0 },
});
