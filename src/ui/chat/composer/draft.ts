/** What is being written in one chat, and what becomes of it; the views carry it out. */
import { EmojiMarks, type EncodedText, findEmoji, stripMarks } from '@/lib/emoji';
import { isPrivateMessage } from '@/lib/private-messages';
import type { MessageRecord } from '@/lib/records';
import { isBlankText } from './rules';

/** A text in the field, and the custom emoji that its marks stand for. */
export interface Writing {
  text: string;
  marks: EmojiMarks;
}

/** A new message, as far as it has been written. */
interface NewMessage {
  writing: Writing;
  reply: MessageRecord | null;
  /** The user wants only the team to read it. */
  privateOn: boolean;
  /** What everybody was to read, before the message became private. It comes back when the privacy is given up. */
  publicWriting: Writing;
}

/**
 * Text, answer and privacy of something that is sent. For a file they are settled when the file is picked, however long
 * its preparation takes.
 */
export interface SendOptions {
  /** The text in the field, with plain emoji in place of custom ones; empty when it stays there. */
  text: string;
  replyTo: MessageRecord | null;
  isPrivate: boolean;
}

/** New words for a sent message. */
export interface Edit {
  message: MessageRecord;
  writing: Writing;
}

export interface Draft {
  newMessage: NewMessage;
  /** Stands in the field in place of the new message, which waits. */
  edit: Edit | null;
  /** Those that the server didn't take: they come back one by one, as soon as the field is free. */
  failedEdits: readonly Edit[];
}

const blank = (text = ''): Writing => ({ text, marks: new EmojiMarks() });

function loaded({ text, ents }: Pick<MessageRecord, 'text' | 'ents'>): Writing {
  const marks = new EmojiMarks();
  return { text: marks.load(text, ents), marks };
}

const emptyMessage = (): NewMessage => ({
  writing: blank(),
  reply: null,
  privateOn: false,
  publicWriting: blank(),
});

export const emptyDraft = (): Draft => ({
  newMessage: emptyMessage(),
  edit: null,
  failedEdits: [],
});

/** What others get; nothing of a text that can't be seen. */
export const encode = ({ text, marks }: Writing): EncodedText =>
  isBlankText(text) ? { text: '', ents: [] } : marks.encode(text, (id) => findEmoji(id)?.alt);

const isChanged = ({ message, writing }: Edit): boolean =>
  encode(writing).text !== message.text.trim();

type StoredEdit = EncodedText & Pick<Edit, 'message'>;

/** A draft as the device keeps it while the app is closed. */
export interface StoredDraft extends EncodedText {
  /** The message that the text answers. */
  reply?: MessageRecord;
  edit?: StoredEdit;
  /** They wait behind that one. */
  others?: StoredEdit[];
}

/** Encoded for the field: whoever comes back writes on where they stopped, behind the last space. */
function halfText(writing: Writing): EncodedText {
  const { text, ents } = encode(writing);
  const [end = ''] = /\s*$/.exec(stripMarks(writing.text)) ?? [];
  return { text: text && text + end, ents };
}

/** The part of a draft that everybody may read. */
export function storedForm({ newMessage, edit, failedEdits }: Draft): StoredDraft {
  const { reply, writing, publicWriting } = newMessage;
  const isSecret = sentPrivately(newMessage);
  const text = halfText(isSecret ? publicWriting : writing);
  const [first, ...others] = [...(edit ? [edit] : []), ...failedEdits]
    .filter((one) => !isPrivateMessage(one.message) && isChanged(one))
    .map((one) => ({ ...halfText(one.writing), message: one.message }));
  return {
    ...text,
    ...(text.text && reply && !isSecret && { reply }),
    ...(first && { edit: first }),
    ...(others.length > 0 && { others }),
  };
}

const restoredEdit = ({ message, ...text }: StoredEdit): Edit => ({
  message,
  writing: loaded(text),
});

export const restored = ({ edit, others = [], reply, ...text }: StoredDraft): Draft => ({
  newMessage: { ...emptyMessage(), writing: loaded(text), reply: reply ?? null },
  edit: edit ? restoredEdit(edit) : null,
  failedEdits: others.map(restoredEdit),
});

/** Another tab has sent a text, or thrown it away: what is a part of it doesn't stay here. */
export function endedElsewhere(draft: Draft, text: string): Draft {
  const ours = encode(draft.newMessage.writing).text;
  const isPart = ours !== '' && !sentPrivately(draft.newMessage) && text.startsWith(ours);
  return isPart ? { ...draft, newMessage: emptyMessage() } : draft;
}

/** Whether only the team, or one person, will read the new message. */
export const sentPrivately = ({ privateOn, reply }: NewMessage): boolean =>
  privateOn || (reply !== null && isPrivateMessage(reply));

/** What goes with a message that is sent now. It is read from the new message, never from an edit in the field. */
export const optionsOf = ({ newMessage }: Draft): SendOptions => ({
  text: encode(newMessage.writing).text,
  replyTo: newMessage.reply,
  isPrivate: sentPrivately(newMessage),
});

/** Private messages with the same person. */
const inSameThread = (a: MessageRecord | null, b: MessageRecord | null): boolean =>
  !!a?.private_thread && a.private_thread === b?.private_thread;

const isFree = ({ newMessage, edit }: Draft): boolean => !edit && newMessage.writing.text === '';

function withFailedEdit(draft: Draft): Draft {
  const [edit, ...failedEdits] = draft.failedEdits;
  if (!edit || !isFree(draft)) return draft;
  const next = { ...draft, edit, failedEdits };
  return edit.message.kind === 'deleted' ? afterDeletion(next, edit) : next;
}

/** What was written in private reaches nobody else: the public text takes its place. */
function readdress(draft: Draft, change: Partial<Pick<NewMessage, 'reply' | 'privateOn'>>): Draft {
  const before = draft.newMessage;
  const after = { ...before, ...change };
  const isHidden = sentPrivately(before);
  const staysAmongThem =
    sentPrivately(after) &&
    (!before.reply || !isPrivateMessage(before.reply) || inSameThread(before.reply, after.reply));
  if (isHidden && !staysAmongThem) {
    after.writing = before.publicWriting;
    after.publicWriting = blank();
  } else if (!isHidden && sentPrivately(after)) after.publicWriting = before.writing;
  return { ...draft, newMessage: after };
}

/** The text in the field. */
export const writingOn = ({ newMessage, edit }: Draft): Writing => (edit ?? newMessage).writing;

export function write(draft: Draft, writing: Writing): Draft {
  const { newMessage, edit } = draft;
  if (edit) return { ...draft, edit: { ...edit, writing } };
  return withFailedEdit({ ...draft, newMessage: { ...newMessage, writing } });
}

/** Adds a text that was begun elsewhere to the new message, before or after what stands there. */
export function joinText(draft: Draft, text: string, place: 'before' | 'after'): Draft {
  const { newMessage } = draft;
  const { writing } = newMessage;
  if (isBlankText(text)) return draft;
  const parts = place === 'before' ? [text, writing.text] : [writing.text, text];
  const whole = parts.filter((part) => !isBlankText(part)).join('\n');
  return { ...draft, newMessage: { ...newMessage, writing: { ...writing, text: whole } } };
}

export const setPrivate = (draft: Draft, privateOn: boolean): Draft =>
  readdress(draft, { privateOn });

/** The edits that wait behind what comes next: the one in the field is among them if it has new words. */
function waitingEdits({ edit, failedEdits }: Draft): readonly Edit[] {
  const isBegun = edit && isChanged(edit) && !isBlankText(edit.writing.text);
  return isBegun ? [edit, ...failedEdits] : failedEdits;
}

function beginEdit(draft: Draft, message: MessageRecord): Draft {
  const waiting = waitingEdits(draft);
  const own = waiting.find((one) => one.message.id === message.id);
  return {
    ...draft,
    edit: own ?? { message, writing: loaded(message) },
    failedEdits: waiting.filter((one) => one !== own),
  };
}

export const endEdit = (draft: Draft): Draft => withFailedEdit({ ...draft, edit: null });

/** An edited text becomes the answer, unless another text waits or the edit is private and the answer isn't. */
function beginReply(draft: Draft, reply: MessageRecord): Draft {
  const { edit } = draft;
  const next = readdress({ ...draft, edit: null }, { reply });
  if (!edit) return next;
  const mayMove = !isPrivateMessage(edit.message) || inSameThread(edit.message, reply);
  return mayMove && isBlankText(next.newMessage.writing.text)
    ? { ...next, newMessage: { ...next.newMessage, writing: edit.writing } }
    : { ...next, failedEdits: waitingEdits(draft) };
}

export const endReply = (draft: Draft): Draft => withFailedEdit(readdress(draft, { reply: null }));

/** The message that the screen wants answered or changed; one of them at most. */
export interface Target {
  reply: MessageRecord | null;
  editing: MessageRecord | null;
}

export function aim(draft: Draft, before: Target, { reply, editing }: Target): Draft {
  if (editing) return beginEdit(draft, editing);
  if (reply) return beginReply(draft, reply);
  const { edit, newMessage } = draft;
  if (before.editing) return edit?.message.id === before.editing.id ? endEdit(draft) : draft;
  return before.reply && newMessage.reply?.id === before.reply.id ? endReply(draft) : draft;
}

/**
 * After a new message: what went along with it is gone, unless it was changed meanwhile. What stays is a text for the
 * same readers, whose custom emoji are plain ones from then on.
 */
export function afterSending(draft: Draft, { text, replyTo, isPrivate }: SendOptions): Draft {
  const { newMessage } = draft;
  const isGone = isBlankText(newMessage.writing.text) || encode(newMessage.writing).text === text;
  const writing = isGone ? blank() : blank(stripMarks(newMessage.writing.text));
  if (!isGone && sentPrivately(newMessage)) {
    return { ...draft, newMessage: { ...newMessage, writing } };
  }
  return withFailedEdit({
    ...draft,
    newMessage: {
      writing,
      reply: newMessage.reply?.id === replyTo?.id ? null : newMessage.reply,
      privateOn: newMessage.privateOn && !isPrivate,
      publicWriting: blank(),
    },
  });
}

/** The newest words for a message count. */
export const withFailed = (draft: Draft, failed: Edit): Draft =>
  withFailedEdit({
    ...draft,
    failedEdits: [
      ...draft.failedEdits.filter(({ message }) => message.id !== failed.message.id),
      failed,
    ],
  });

/** The same for one that an earlier run of the app had begun to save. */
export const withReturned = (
  draft: Draft,
  { message, text, ents = [] }: Pick<Edit, 'message'> & Pick<MessageRecord, 'text' | 'ents'>,
): Draft => withFailed(draft, { message, writing: loaded({ text, ents }) });

function writeAgain(
  draft: Draft,
  writing: Writing,
  { replyTo, isPrivate }: Omit<SendOptions, 'text'>,
) {
  const newMessage = { ...emptyMessage(), writing, reply: replyTo };
  const privateOn = isPrivate && !sentPrivately(newMessage);
  return { ...draft, newMessage: { ...newMessage, privateOn } };
}

/** A text that the server refused is written once more, if the field is free. */
export function takeBack(draft: Draft, message: MessageRecord, reply: MessageRecord | null): Draft {
  if (!isFree(draft)) return draft;
  const isPrivate = isPrivateMessage(message);
  return writeAgain(draft, loaded(message), { replyTo: reply, isPrivate });
}

/** What was to go along with a file that can't be sent. It joins a newer text only where everybody reads both. */
export function giveBack(draft: Draft, { text, ...along }: SendOptions): Draft {
  if (isBlankText(text)) return draft;
  if (isFree(draft)) return writeAgain(draft, blank(text), along);
  const isOpen = !along.isPrivate && !sentPrivately(draft.newMessage);
  return isOpen ? joinText(draft, text, 'before') : draft;
}

/** The edited message was deleted: its new words stay, as those of a new message. What was private never does. */
function afterDeletion(draft: Draft, edit: Edit): Draft {
  const next = { ...draft, edit: null };
  if (isPrivateMessage(edit.message) || !isChanged(edit)) return withFailedEdit(next);
  const { newMessage } = draft;
  if (!isBlankText(newMessage.writing.text)) {
    return joinText(next, stripMarks(edit.writing.text), 'after');
  }
  return { ...next, newMessage: { ...newMessage, writing: edit.writing } };
}

/** A newer copy of a message, which may be the one that is answered or changed. */
export function renewMessage(draft: Draft, message: MessageRecord): Draft {
  const { newMessage, edit } = draft;
  const failed = draft.failedEdits.find((one) => one.message.id === message.id);
  if (failed && failed.message !== message) {
    const renew = (one: Edit) => (one === failed ? { ...failed, message } : one);
    return renewMessage({ ...draft, failedEdits: draft.failedEdits.map(renew) }, message);
  }
  if (edit?.message.id === message.id && edit.message !== message) {
    return message.kind === 'deleted'
      ? afterDeletion(draft, edit)
      : { ...draft, edit: { ...edit, message } };
  }
  if (newMessage.reply?.id !== message.id || newMessage.reply === message) return draft;
  return { ...draft, newMessage: { ...newMessage, reply: message } };
}

/** For readers who may be others than before: nothing private stays. */
export function withoutSecrets(draft: Draft): Draft {
  const { edit, failedEdits, newMessage } = draft;
  const isPublic = (one: Edit) => !isPrivateMessage(one.message);
  return {
    edit: edit && isPublic(edit) ? edit : null,
    failedEdits: failedEdits.filter(isPublic),
    newMessage: sentPrivately(newMessage)
      ? { ...emptyMessage(), writing: newMessage.publicWriting }
      : newMessage,
  };
}
