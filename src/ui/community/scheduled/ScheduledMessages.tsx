/*
 * Lists one chat's scheduled messages and runs the actions on them. The list comes from the
 * server, and each action goes through `act`, which marks the message as changing by its id,
 * reports the outcome in a toast and reloads the list on success. A clock watches the first
 * message of the list and reloads the list shortly after that message is due. Sending and
 * canceling also search the chat itself, because a message that is gone from the list may have
 * been either sent or canceled.
 */
import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { chatTitle } from '@/i18n/server';
import { ask } from '@/lib/ask';
import { carryOut } from '@/lib/carry-out';
import { decision, sameText } from '@/lib/deeds';
import { once } from '@/lib/doubt';
import { errText, isSettledAlready } from '@/lib/error-texts';
import { findPosted } from '@/lib/posted';
import type { MessageRecord, ScheduledMessageRecord } from '@/lib/records';
import { forgetSeen } from '@/lib/schedule-attempts';
import { useStore } from '@/lib/store';
import { toast } from '@/lib/toast';
import { CommunityPage } from '../../common/CommunityPage';
import { ScheduleSheet, whenLabel } from '../../common/ScheduleSheet';
import {
  askFirst,
  Empty,
  SafeScrollView,
  ScreenAwaited,
  useChanges,
  useClockUntil,
  useLoad,
} from '../../kit';
import { ScheduledCard } from './ScheduledCard';

/** Time for the server to send a message that is due. */
const GRACE_MS = 2_000;

/** A chat's scheduled messages, which can be sent at once, delayed or canceled. */
export function ScheduledMessages({ id }: { id: string }) {
  // Undefined while the store doesn't have the chat. The page then has no subtitle.
  const title = useStore(({ chats }) => chats[id] && chatTitle(chats[id]));
  return (
    <CommunityPage id={id} title={t('chat.scheduledMessagesId')} subtitle={title}>
      {() => <Waiting key={id} chatId={id} />}
    </CommunityPage>
  );
}

async function loadScheduled(chatId: string): Promise<ScheduledMessageRecord[]> {
  const answer = await ask('GET /chats/:id/scheduled', { id: chatId });
  return answer.scheduled;
}

/** Whether the message is in the chat, after number `last`. With 0, searches the latest ones. */
const isPosted = async (chatId: string, last: number, scheduled: ScheduledMessageRecord) => {
  // The match rests on the sender and the text; the id of the scheduled message isn't compared.
  const isIt = (message: MessageRecord) =>
    message.sender.id === scheduled.sender?.id && sameText(message.text, scheduled.text);
  return (await findPosted(chatId, last, isIt)) !== null;
};

/** After a lost answer, only the chat proves that it was sent: others may have canceled it. */
function sendScheduled(chatId: string, message: ScheduledMessageRecord) {
  const { id: sid } = message;
  // Read before the call, so that the search covers just what is posted afterwards. With
  // `last_seq` 41, an older message number 40 with the same text can't pass for the one sent now.
  const last = useStore.getState().chats[chatId]?.last_seq ?? 0;
  const isSent = () => isPosted(chatId, last, message);
  return once(
    'POST /chats/:id/scheduled/:sid/send',
    { id: chatId, sid, body: {} },
    decision('scheduled message', sid, () => loadScheduled(chatId), isSent),
  );
}

/**
 * The message may have been sent meanwhile. If it is neither scheduled nor in the chat, it was
 * canceled, by this call or another.
 */
async function cancelScheduled(chatId: string, message: ScheduledMessageRecord): Promise<void> {
  try {
    const place = { id: chatId, sid: message.id };
    await carryOut('DELETE /chats/:id/scheduled/:sid', place, { asksWhy: true });
  } catch (error) {
    // The error is dropped only if it says that the matter is settled and a search of the chat
    // finds no such message. A failed search counts as found, so an unproven cancellation is
    // reported as an error. A dropped error makes the call a success for `act`.
    if (!isSettledAlready(error) || (await isPosted(chatId, 0, message).catch(() => true)))
      throw error;
  }
}

function Waiting({ chatId }: { chatId: string }) {
  const { loaded, reload } = useLoad(chatId, async () => {
    const scheduled = await loadScheduled(chatId);
    forgetSeen(chatId, scheduled);
    return scheduled;
  });
  const [changing, change] = useChanges();
  // The message whose new time is being picked. Null keeps the sheet closed.
  const [delayed, setDelayed] = useState<ScheduledMessageRecord | null>(null);

  // Watching the first message is enough if the list starts with the earliest one. After a reload,
  // the message that then comes first is watched.
  const next = loaded.kind === 'ready' ? loaded.value[0]?.send_at : undefined;
  // With nothing waiting, this is Infinity, which the clock never reaches. A `send_at` of 50,000
  // gives 52,000.
  const gone = next === undefined ? Infinity : next + GRACE_MS;
  const isGone = useClockUntil(gone) >= gone;
  // Depends on the boolean and not on the time, so a tick of the clock alone doesn't reload the
  // list.
  useEffect(() => {
    if (isGone) reload();
  }, [isGone, reload]);

  // The early returns stand below all hooks, because React needs the same hooks in the same order
  // on each render.
  if (loaded.kind !== 'ready') return <ScreenAwaited loaded={loaded} retry={reload} />;
  if (loaded.value.length === 0) {
    return (
      <Empty
        icon="calendar"
        title={t('chat.scheduled.noScheduledMessagesId')}
        sub={t('chat.scheduled.writeAMessageInTheChatAndId')}
      />
    );
  }

  // The message's id is the key of the change, so only the card of that message becomes busy.
  const act = (sid: string, done: string, work: () => Promise<unknown>) =>
    change(sid, work, {
      done: () => {
        toast(done);
        reload();
      },
      // A message that was settled elsewhere gets a plain toast, other failures get one of the
      // 'err' kind. If `stays()` is false, nothing is shown.
      failed: (error, stays) => {
        if (!stays()) return;
        if (isSettledAlready(error)) toast(t('chat.scheduled.over'));
        else toast(errText(error), 'err');
      },
    });
  const sendNow = (message: ScheduledMessageRecord) =>
    act(message.id, t('chat.scheduled.sent'), () => sendScheduled(chatId, message));
  const delay = ({ id }: ScheduledMessageRecord, time: number) =>
    act(id, t('chat.scheduled.rescheduledForId', { arg1: whenLabel(time) }), () =>
      carryOut('PATCH /chats/:id/scheduled/:sid', { id: chatId, sid: id, body: { send_at: time } }),
    );
  // Unlike sending and delaying, this asks first. A refusal ends it before any request.
  const giveUp = async (message: ScheduledMessageRecord) => {
    const isGivenUp = await askFirst(
      t('chat.scheduled.cancelThisMessageId'),
      t('chat.scheduled.theMessageWontBeSentId'),
      { text: t('admin.chat.cancelId'), style: 'destructive' },
      t('settings.noSettings'),
    );
    if (!isGivenUp) return;
    await act(message.id, t('chat.scheduled.canceledId'), () => cancelScheduled(chatId, message));
  };

  return (
    <>
      <SafeScrollView contentContainerStyle={styles.list}>
        {loaded.value.map((message) => (
          <ScheduledCard
            key={message.id}
            message={message}
            isBusy={changing.has(message.id)}
            onSend={() => void sendNow(message)}
            onDelay={() => setDelayed(message)}
            onCancel={() => void giveUp(message)}
          />
        ))}
      </SafeScrollView>
      <ScheduleSheet
        open={delayed !== null}
        initial={delayed?.send_at}
        onClose={() => setDelayed(null)}
        onPick={(time) => {
          // `delayed` is a constant of this render, so the next line still has the message after
          // the state is cleared.
          setDelayed(null);
          if (delayed) void delay(delayed, time);
        }}
      />
    </>
  );
}

const styles = StyleSheet.create({ list: { gap: 12, padding: 16 } });
