/*
 * Draws one row of a request as a chat bubble and, if its outbox entry has failed, adds the reason
 * and a discard button below. Both retrying and discarding go to the store of the user's own
 * requests, and a rejected call ends in `tellFailure`. The row isn't changed here; a new state has
 * to arrive through the `row` prop.
 */
import { StyleSheet, View } from 'react-native';
import { isRTL, t } from '@/i18n';
import { ApiError } from '@/lib/api-error';
import { privateRequestError, useOwnPrivateRequestsStore } from '@/lib/private-requests';
import type { MessageRecord } from '@/lib/records';
import { useStore } from '@/lib/store';
import { Announced, Button } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { Bubble } from '../../message/Bubble';
import { tellFailure } from '../tell-failure';
import type { ThreadRow } from './thread-rows';

/**
 * The store is asked by message id. This works for unsent texts because `threadRows` gives their
 * message the id of the queue entry.
 */
const retry = (message: MessageRecord): void =>
  void useOwnPrivateRequestsStore.getState().retry(message.id).catch(tellFailure);

const discard = (entryId: string): void =>
  void useOwnPrivateRequestsStore.getState().discard(entryId).catch(tellFailure);

/**
 * Stands in for the bubble's reaction and jump handlers, which do nothing in a request.
 */
const nothing = () => undefined;

interface RequestTextProps {
  chatId: string;
  /**
   * An `outbox` with any status but 'failed' shows the bubble alone. A failed one without an error
   * code still gets the discard button, with no reason above it.
   */
  row: ThreadRow;
  mine: boolean;
}

/** A text of a request. A refused one shows the reason, and can be discarded. */
export function RequestText({ chatId, row: { message, outbox }, mine }: RequestTextProps) {
  const theme = useTheme();
  // Falls back to an empty string while no account is loaded, so the bubble gets a string in
  // either case.
  const myId = useStore(({ me }) => me?.id ?? '');
  return (
    <View>
      <Bubble
        chatId={chatId}
        m={message}
        mine={mine}
        showName={false}
        isGroup={false}
        protectedContent
        myId={myId}
        onReact={nothing}
        onJumpTo={nothing}
        onRetry={retry}
      />
      {outbox?.status === 'failed' && (
        <View style={styles.failure}>
          <Announced size={12.5} color={theme.danger}>
            {outbox.errorCode ? privateRequestError(new ApiError(0, outbox.errorCode)) : null}
          </Announced>
          <Button
            small
            kind="ghost"
            title={t('privateRequests.discardMessage')}
            onPress={() => discard(outbox.id)}
          />
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  // Aligned with the bubble, which is on the right in every language.
  failure: { alignItems: isRTL ? 'flex-start' : 'flex-end', gap: 4, marginHorizontal: 12 },
});
