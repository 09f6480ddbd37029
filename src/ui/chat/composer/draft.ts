/** The state of a chat's draft, and how it changes. Views and storage are elsewhere. */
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
  /** Only the team may read it, by the user's choice. */
  privateOn: boolean;
  /** The public text from before the message became private. Comes back when it is public again. */
  publicWriting: Writing;
}

/**
 * Text, reply and privacy of something that is sent. For a file they are fixed when it is picked,
 * not when it is ready.
 */
export interface SendOptions {
  /** The text in the field, with plain emoji for custom ones; empty if it isn't sent along. */
  text: string;
  replyTo: MessageRecord | null;
  isPrivate: boolean;
}

/** A new text for a sent message. */
export interface Edit {
  message: MessageRecord;
  writing: Writing;
}

export interface Draft {
  newMessage: NewMessage;
  /** The edit in the field. The new message waits until it ends. */
  edit: Edit | null;
  /** Edits that the server didn't take. They return one by one when the field is free. */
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

/** The text as it is sent; empty if it has no visible characters. */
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
  /** Edits that wait behind `edit`. */
  others?: StoredEdit[];
}

/** Encoded for the field: keeps spaces at the end, so that the user can go on writing. */
function halfText(writing: Writing): EncodedText {
  const { text, ents } = encode(writing);
  const [end = ''] = /\s*$/.exec(stripMarks(writing.text)) ?? [];
  return { text: text && text + end, ents };
}

/** The draft as the device stores it, without private texts. */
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

/** Another tab has sent or discarded `text`. Drops this tab's draft if `text` begins with it. */
export function endedElsewhere(draft: Draft, text: string): Draft {
  const ours = encode(draft.newMessage.writing).text;
  const isPart = ours !== '' && !sentPrivately(draft.newMessage) && text.startsWith(ours);
  return isPart ? { ...draft, newMessage: emptyMessage() } : draft;
}

/** Whether only the team, or one person, will read the new message. */
export const sentPrivately = ({ privateOn, reply }: NewMessage): boolean =>
  privateOn || (reply !== null && isPrivateMessage(reply));

/** What is sent along with a message now. Comes from the new message, never from an edit. */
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

/** Changes reply or privacy. The public text replaces a private one that would get new readers. */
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

/** Adds `text` to the new message, before or after its own text. */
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

/** Edits to return to later, including the one in the field if it was changed. */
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

/** Starts a reply. It takes over an edited text, unless a new text waits or the readers differ. */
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

/** The message to reply to or to edit, as chosen on the screen; one at most. */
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
 * Removes what was sent from the draft, unless it was changed meanwhile. A changed text keeps its
 * readers, but its custom emoji become plain ones.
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

/** Keeps a failed edit for the field. It replaces an older one of the same message. */
export const withFailed = (draft: Draft, failed: Edit): Draft =>
  withFailedEdit({
    ...draft,
    failedEdits: [
      ...draft.failedEdits.filter(({ message }) => message.id !== failed.message.id),
      failed,
    ],
  });

/** Like `withFailed`, for an edit that an earlier run of the app began to save. */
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

/** Returns a text that the server refused to the field, if that is free. */
export function takeBack(draft: Draft, message: MessageRecord, reply: MessageRecord | null): Draft {
  if (!isFree(draft)) return draft;
  const isPrivate = isPrivateMessage(message);
  return writeAgain(draft, loaded(message), { replyTo: reply, isPrivate });
}

/** Returns the text of a file that can't be sent. It joins a newer text only if both are public. */
export function giveBack(draft: Draft, { text, ...along }: SendOptions): Draft {
  if (isBlankText(text)) return draft;
  if (isFree(draft)) return writeAgain(draft, blank(text), along);
  const isOpen = !along.isPrivate && !sentPrivately(draft.newMessage);
  return isOpen ? joinText(draft, text, 'before') : draft;
}

/** The edited message was deleted: its new text becomes a new message, unless it was private. */
function afterDeletion(draft: Draft, edit: Edit): Draft {
  const next = { ...draft, edit: null };
  if (isPrivateMessage(edit.message) || !isChanged(edit)) return withFailedEdit(next);
  const { newMessage } = draft;
  if (!isBlankText(newMessage.writing.text)) {
    return joinText(next, stripMarks(edit.writing.text), 'after');
  }
  return { ...next, newMessage: { ...newMessage, writing: edit.writing } };
}

/** Takes over a newer copy of a message that is being answered or edited. */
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

/** Drops all private texts, because their readers may have changed. */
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
