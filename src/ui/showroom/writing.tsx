/** A chat's header and composer, with made-up chats. */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { setPrefs, usePrefs } from '@/lib/prefs';
import type { ChatRecord, MessageRecord } from '@/lib/records';
import { useStore } from '@/lib/store';
import { dateNow } from '@/platform/time';
import { aChat } from '../../../test/records';
import { Composer, type ComposerProps } from '../chat/composer';
import { VideoPreparation } from '../chat/composer/sending/VideoPreparation';
import { ChatHeader } from '../chat/header';
import { SupportConversation } from '../chat/support/SupportConversation';
import { ScheduleSheet } from '../common/ScheduleSheet';
import { Button, Txt } from '../kit';
import { hard, say } from './samples';

/**
 * One shared handler for callbacks whose effect doesn't matter here.
 */
const nothing = () => undefined;

/**
 * The prefix keeps these ids apart from other chats in the shared store: 'plain' becomes
 * 'showroom_plain'. `fields` is spread last, so a title passed in replaces the default one.
 */
const chat = (id: string, fields: Partial<ChatRecord>) =>
  aChat({ id: `showroom_${id}`, title: say.title, member_count: 1_204, ...fields });

/**
 * Fills in a complete record, so that a caller names just what differs. Here too `fields` must
 * stay last, or the defaults would win.
 */
const message = (fields: Partial<MessageRecord>): MessageRecord => ({
  id: 'showroom',
  seq: 1,
  kind: 'text',
  text: say.hint,
  sender: { id: 'layla', name: say.typed, title: '', role: 'member' },
  media: null,
  reply_to: null,
  reply_preview: null,
  reactions: {},
  created_at: 0,
  edited_at: null,
  ...fields,
});

const parent = { id: 'showroom_parent', title: hard.mixedTitle };
/**
 * Built once at module load, so the records stay the same objects across renders. The support chat
 * closes 5,400,000 ms after that moment, which is 90 minutes.
 */
const CHATS = {
  plain: chat('plain', { title: hard.englishTitle }),
  arabic: chat('arabic', {
    title: hard.arabicTitle,
    format: 'channel',
    brand: { id: 'b', name: say.longTitle, handle: 'b', avatar: null, verified: true },
  }),
  saved: chat('saved', { kind: 'saved' }),
  support: chat('support', {
    kind: 'support',
    support: {
      status: 'open',
      closes_at: dateNow() + 5_400_000,
      role: 'student',
      parent,
      peer: { name: say.typed, avatar: null },
    },
  }),
};

/**
 * The headers get just a chat id, so the records have to be in the store for them. The effect puts
 * them there after the first render, and the ids are thus unknown to the store during that render
 * unless an earlier mount has added them.
 */
export function ChatHeaders() {
  useEffect(() => {
    // The old maps are spread first, so other chats keep their entries and just the showroom's ids
    // are set. Mounting again writes the same ids, so nothing piles up. Of the pins, number 1 has
    // a message with that `seq` in `msgs`; 2 and 9 are given none here.
    const { chats, pins, msgs } = useStore.getState();
    const added = Object.fromEntries(Object.values(CHATS).map((one) => [one.id, one]));
    useStore.setState({
      chats: { ...chats, ...added },
      pins: { ...pins, [CHATS.plain.id]: [1, 2], [CHATS.arabic.id]: [9] },
      msgs: { ...msgs, [CHATS.plain.id]: [message({ seq: 1 })] },
    });
    // Merged in the same way, because `hiddenSenders` holds the lists of other chats too. The
    // Arabic channel gets three hidden senders.
    const { hiddenSenders } = usePrefs.getState();
    setPrefs({ hiddenSenders: { ...hiddenSenders, [CHATS.arabic.id]: ['a', 'b', 'c'] } });
  }, []);
  const rest = { onShowAll: nothing, onBarGone: nothing, onJump: nothing, onTool: nothing };
  // The id is the one that `message` gives its sender.
  const scope = { ids: ['layla'], names: [say.typed] };
  // The field is optional in the record's type, but the support entry of `CHATS` sets it.
  const support = CHATS.support.support!;
  // `left` is the time to closing in ms. `now` is counted back from `closes_at` instead of being
  // read from the clock, so the bar looks the same however long the page stays open: 5,400,000
  // shows 90 minutes left, and 0 shows the very moment of closing.
  const bar = (left: number) => (
    <SupportConversation
      chatId={CHATS.support.id}
      support={support}
      now={support.closes_at - left}
      bottomInset={0}
      onChange={nothing}
    />
  );
  return (
    <View style={styles.list}>
      <ChatHeader {...rest} chatId={CHATS.plain.id} scope={null} />
      <ChatHeader {...rest} chatId={CHATS.plain.id} scope={scope} />
      <ChatHeader {...rest} chatId={CHATS.arabic.id} scope={null} />
      <ChatHeader {...rest} chatId={CHATS.saved.id} scope={null} />
      <ChatHeader {...rest} chatId={CHATS.support.id} scope={null} supportBar={bar(5_400_000)} />
      {bar(0)}
    </View>
  );
}

/**
 * The starting point for each state below: a member who may write, with no limits set. As it is
 * typed as the full `ComposerProps`, a new required prop must be added here before the code
 * compiles. The empty `chatId` is replaced in `Composers`.
 */
const MAY_ALL: ComposerProps = {
  chatId: '',
  canSend: true,
  isChannel: false,
  isMember: true,
  muted: false,
  isTeam: false,
  richMedia: true,
  writeBanned: false,
  textOff: false,
  mediaOff: false,
  pollsOff: false,
  slow: 0,
  plain: false,
  restricted: false,
  privateTo: 'staff',
  privateToggle: false,
  mutedUntil: null,
  reply: null,
  editing: null,
  onClear: nothing,
  bottomInset: 0,
};

const answered = message({});
/**
 * Each entry lists just its differences from `MAY_ALL`, and its key becomes the label, the test id
 * and a part of the chat id. In 'edit' the entity must cover exactly the rocket: with a hint of 10
 * characters the space is at index 10 and the rocket starts at 11, hence `length + 1`, and it
 * takes two UTF-16 units, hence `l: 2`. The ban ends 90,000,000 ms after loading, which is 25
 * hours.
 */
const STATES: Record<string, Partial<ComposerProps>> = {
  empty: { privateToggle: true },
  reply: { reply: answered },
  edit: {
    editing: message({
      id: 'edit',
      text: `${say.hint} 🚀`,
      ents: [{ o: say.hint.length + 1, l: 2, e: 's_rocket' }],
    }),
  },
  private: { reply: message({ id: 'private', private: true, private_thread: 'layla' }) },
  'no text': { textOff: true },
  'nothing allowed': { textOff: true, mediaOff: true },
  banned: { writeBanned: true, mutedUntil: dateNow() + 90_000_000 },
  channel: { isChannel: true },
};

/**
 * The order of the spreads matters: `chatId` has to follow `MAY_ALL` to replace its empty one, and
 * the state comes last to override the defaults. Each composer gets its own id, such as
 * 'showroom_reply', so they don't pass for one chat.
 */
export function Composers() {
  // Closing and picking both just shut the sheet; the picked time is dropped.
  const [isOpen, setOpen] = useState(false);
  return (
    <View style={styles.list}>
      {Object.entries(STATES).map(([name, state]) => (
        <View key={name} testID={`composer ${name}`}>
          <Txt size={12.5} dim={3} style={styles.name}>
            {name}
          </Txt>
          <Composer {...MAY_ALL} chatId={`showroom_${name}`} {...state} />
        </View>
      ))}
      <Button small kind="secondary" title="schedule" onPress={() => setOpen(true)} />
      <ScheduleSheet open={isOpen} onClose={() => setOpen(false)} onPick={() => setOpen(false)} />
      <VideoSheets />
    </View>
  );
}

/**
 * `as const` keeps the literal names, from which the type of `kind` is derived, so a name added
 * here gets its button and is allowed as a state.
 */
const VIDEO = ['preparing', 'uploading', 'paused', 'finishing'] as const;

/**
 * With `kind` null the sheet gets a null state; otherwise it gets that kind with the same fixed
 * part, 0.42, since nothing is really sent. Resuming leads to 'uploading' and cancelling back to
 * null.
 */
function VideoSheets() {
  const [kind, setKind] = useState<(typeof VIDEO)[number] | null>(null);
  return (
    <>
      {VIDEO.map((name) => (
        <Button key={name} small kind="secondary" title={name} onPress={() => setKind(name)} />
      ))}
      <VideoPreparation
        state={kind && { kind, part: 0.42 }}
        onResume={() => setKind('uploading')}
        onCancel={() => setKind(null)}
      />
    </>
  );
}

const styles = StyleSheet.create({
  list: { gap: 12, paddingVertical: 12 },
  name: { paddingHorizontal: 12 },
});
