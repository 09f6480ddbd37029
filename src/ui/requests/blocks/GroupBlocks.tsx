/*
 * Lists the senders whom a group has blocked, each with a button that lifts the block. All loading
 * and unblocking goes through useBlocks; the rows get plain props and a callback already bound to
 * their user. Failure, an empty list and a first load share the list's empty slot, while a failure
 * with rows still present goes below them. Pulling down and every retry button lead to the same
 * reload.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { dayLabel } from '@/i18n/format';
import { localizeDisplayName } from '@/i18n/server';
import { errText } from '@/lib/error-texts';
import type { PrivateRequestBlockRecord } from '@/lib/records';
import {
  Button,
  columns,
  Empty,
  Failure,
  FocusArea,
  Hint,
  LongList,
  PullToRefresh,
  ResponsiveRow,
  RowGuard,
  SettingsLoadState,
  TextColumn,
  Txt,
  useScreenBottomPadding,
} from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { PrivateRequestAvatar } from '../PrivateRequestAvatar';
import { useBlocks } from './use-blocks';

/**
 * Height of a row in its usual shape: 12 padding, the button's minimum of 44, and 12 padding again
 * make 68.
 */
const USUAL_ROW = 68;

/** `account` is the user who opened the list: nobody else may see it. */
export function GroupBlocks({ id, account }: { id: string; account: string }) {
  // `unblocking` is a user's id or null. It is also passed as `extraData`, because `data` stays
  // the same while an unblock runs and the rows would otherwise not show the change.
  const { blocks, hasFailed, failure, isPulled, pull, unblocking, unblock } = useBlocks(
    id,
    account,
  );
  const paddingBottom = useScreenBottomPadding();
  // Used in one of two places: instead of the rows when there are none, or as the footer when
  // there are some. `failure` is undefined if the user may not see the blocks, so `hasFailed`
  // decides whether this is shown, not `failure`.
  const notice = (
    <Failure
      title={t('privateRequests.blocksLoadError')}
      reason={errText(failure)}
      retry={pull}
      isTrying={isPulled}
    />
  );
  // The empty slot tests `hasFailed` first because `blocks` is null both before the first answer
  // and after a denied one. Testing `blocks` first would leave a denied user looking at the
  // loading state.
  return (
    <FocusArea style={styles.area}>
      <PullToRefresh isRefreshing={isPulled} onRefresh={pull}>
        <LongList
          data={blocks ?? []}
          keyExtractor={({ user_id }) => user_id}
          renderItem={({ item }) => (
            <RowGuard of={item}>
              <BlockedSender
                block={item}
                isUnblocking={unblocking === item.user_id}
                isDisabled={unblocking !== null}
                onUnblock={() => unblock(item.user_id)}
              />
            </RowGuard>
          )}
          extraData={unblocking}
          recycleItems
          estimatedItemSize={USUAL_ROW}
          ListHeaderComponent={
            <TextColumn>
              <View style={styles.help}>
                <Hint>{t('privateRequests.blocksHelp')}</Hint>
              </View>
            </TextColumn>
          }
          ListEmptyComponent={
            hasFailed ? (
              notice
            ) : blocks ? (
              <Empty icon="block" title={t('privateRequests.blocksEmpty')} />
            ) : (
              <SettingsLoadState retry={pull} />
            )
          }
          ListFooterComponent={hasFailed && blocks && blocks.length > 0 ? notice : null}
          refreshing={isPulled}
          onRefresh={pull}
          contentContainerStyle={{ paddingBottom }}
          style={styles.area}
        />
      </PullToRefresh>
    </FocusArea>
  );
}

interface BlockedSenderProps {
  block: PrivateRequestBlockRecord;
  isUnblocking: boolean;
  /**
   * True in all rows while one unblock runs, so that a second can't start beside it.
   */
  isDisabled: boolean;
  onUnblock: () => void;
}

function BlockedSender({ block, isUnblocking, isDisabled, onUnblock }: BlockedSenderProps) {
  const theme = useTheme();
  // `||` replaces an empty name as well as a missing student.
  const name = localizeDisplayName(block.student?.name || t('calls.user'));
  return (
    <ResponsiveRow
      style={[
        columns.text,
        styles.row,
        { backgroundColor: theme.surface, borderBottomColor: theme.line },
      ]}
    >
      <View style={styles.person}>
        <PrivateRequestAvatar name={name} uri={block.student?.avatar} />
        <View style={styles.texts}>
          <Txt w="bold" size={16}>
            {name}
          </Txt>
          <Txt size={13} dim={2}>
            {dayLabel(block.blocked_at)}
          </Txt>
        </View>
      </View>
      <View style={styles.action}>
        <Button
          small
          kind="secondary"
          title={t('settings.unblockBlocked')}
          about={name}
          loading={isUnblocking}
          disabled={isDisabled}
          onPress={onUnblock}
          style={styles.unblock}
        />
      </View>
    </ResponsiveRow>
  );
}

/**
 * `minWidth: 0` lets a long name shrink inside its row; on the web, a flex item otherwise stays as
 * wide as its content and would push the button out. Changing the row's padding or the button's
 * height also changes what USUAL_ROW should be.
 */
const styles = StyleSheet.create({
  area: { flex: 1 },
  help: { paddingTop: 4, paddingBottom: 12 },
  row: {
    paddingHorizontal: 16,
    paddingVertical: 12,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  person: {
    flexGrow: 1,
    flexShrink: 1,
    minWidth: 0,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
  },
  texts: { flex: 1, minWidth: 0 },
  action: { justifyContent: 'center' },
  unblock: { minHeight: 44 },
});
