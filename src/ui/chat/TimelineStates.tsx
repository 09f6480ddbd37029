import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { errText } from '@/lib/error-texts';
import type { ChatRecord } from '@/lib/records';
import { retryChatWindow, useStore } from '@/lib/store';
import { Button, Empty, Failure, Glass, Txt } from '../kit';
import { HistorySpinner } from './ChatSkeleton';
import type { SenderHistory } from './people/sender-history';

/** Shown when the messages can't be loaded. */
export function HistoryFailure({ chatId }: { chatId: string }) {
  const error = useStore(({ windowError }) => windowError[chatId]);
  return (
    <View style={styles.centred}>
      <Failure reason={errText(error)} retry={() => void retryChatWindow(chatId)} />
    </View>
  );
}

/** Shown in a chat without messages: tells what the chat is for. */
export function EmptyChat({ chat }: { chat: ChatRecord }) {
  const invitation =
    chat.kind === 'saved'
      ? t('chat.writeANoteOrForwardAMessageId')
      : chat.format !== 'channel' && !chat.support
        ? t('chat.askAQuestionOrSayHelloToId')
        : t('chat.startTheConversationId');
  return (
    <View style={styles.empty}>
      <Glass radius={16} style={styles.card}>
        <Txt w="bold" center>
          {t('chats.noMessagesYetChats')}
        </Txt>
        <Txt size={13.5} dim={2} center>
          {invitation}
        </Txt>
      </Glass>
    </View>
  );
}

/** Pages fetched in a row before the user has to ask for more. */
const PAGES = 5;

/** Interval at which a failed page is requested again. */
const ASK_AGAIN_MS = 3_000;

interface AllHiddenProps {
  /** First `seq` of the window; changes with each older page. */
  firstSeq: number | null;
  onOlder: () => void;
}

/** Shown while all loaded messages are of hidden people. Fetches older pages until one is shown. */
export function AllHidden({ firstSeq, onOlder }: AllHiddenProps) {
  const [left, setLeft] = useState(PAGES);
  const [known, setKnown] = useState(firstSeq);
  if (firstSeq !== known) {
    setKnown(firstSeq);
    setLeft(left - 1);
  }
  const isLooking = left > 0;
  const ask = useEffectEvent(onOlder);
  useEffect(() => {
    if (!isLooking) return undefined;
    const next = setTimeout(() => ask()); // the last page is still being processed
    const again = setInterval(() => ask(), ASK_AGAIN_MS);
    return () => {
      clearTimeout(next);
      clearInterval(again);
    };
  }, [firstSeq, isLooking]);
  return (
    <View style={styles.centred}>
      {isLooking ? (
        <HistorySpinner />
      ) : (
        <Empty
          icon="chats"
          title={t('admin.chat.noMessagesId')}
          action={
            <Button
              title={t('admin.chat.olderMessagesId')}
              kind="ghost"
              small
              onPress={() => setLeft(PAGES)}
            />
          }
        />
      )}
    </View>
  );
}

interface ScopeProps {
  history: SenderHistory | undefined;
  onOlder: () => void;
}

const MoreButton = ({ history, onOlder }: { history: SenderHistory; onOlder: () => void }) =>
  history.failed || history.before !== undefined ? (
    <Button
      title={t(history.failed ? 'common.tryAgain' : 'admin.chat.olderMessagesId')}
      kind="ghost"
      small
      onPress={onOlder}
    />
  ) : null;

/** Above the messages of chosen people. Its height is fixed, or the messages below would move. */
export const OlderOfScope = ({ history, onOlder }: ScopeProps) => (
  <View style={styles.older}>
    {!history ? null : history.loading ? (
      <HistorySpinner />
    ) : (
      <MoreButton history={history} onOlder={onOlder} />
    )}
  </View>
);

/** Shown while no messages of the chosen people are loaded, or if there are none. */
export const EmptyScope = ({ history, onOlder }: ScopeProps) => (
  <View style={styles.centred}>
    {!history || history.loading ? (
      <HistorySpinner />
    ) : history.failed ? (
      <Failure retry={onOlder} />
    ) : (
      <Empty
        icon="chats"
        title={t('admin.chat.noMessagesId')}
        action={<MoreButton history={history} onOlder={onOlder} />}
      />
    )}
  </View>
);

const styles = StyleSheet.create({
  centred: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  empty: { alignItems: 'center', paddingTop: 32, paddingHorizontal: 24 },
  card: { maxWidth: 320, paddingVertical: 14, paddingHorizontal: 18, gap: 4 },
  older: { height: 48, alignItems: 'center', justifyContent: 'center' },
});
