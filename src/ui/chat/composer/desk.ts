/** What is being written in one chat, and what becomes of it; the views carry it out. */
import { Draft, type EncodedDraft, findEmoji, stripMarks } from '@/lib/emoji';
import { isPrivateMessage } from '@/lib/private-messages';
import type { MessageRecord } from '@/lib/records';
import { isBlankText } from './rules';

/** A text with the custom emoji that its marks stand for. */
export interface Writing {
  text: string;
  draft: Draft;
}

/** A new message, as far as it has been written. */
interface Letter {
  writing: Writing;
  reply: MessageRecord | null;
  /** The user wants only the team to read it. */
  privateOn: boolean;
  /** What everybody was to read, before the letter became private. It comes back when the privacy is given up. */
  publicWriting: Writing;
}

/**
 * What goes along with something that is sent, as the store's sendings take it. For a file it is settled when the
 * file is picked, however long its preparation takes.
 */
export interface Envelope {
  /** The text in the field, with plain emoji in place of custom ones; empty when it stays there. */
  text: string;
  replyTo: MessageRecord | null;
  isPrivate: boolean;
}

export interface Edit {
  message: MessageRecord;
  writing: Writing;
}

export interface Desk {
  letter: Letter;
  /** Lies on the letter, which waits. */
  edit: Edit | null;
  /** The server didn't take it: it comes back as soon as the field is free. */
  failedEdit: Edit | null;
}

const blank = (text = ''): Writing => ({ text, draft: new Draft() });

function loaded({ text, ents }: Pick<MessageRecord, 'text' | 'ents'>): Writing {
  const draft = new Draft();
  return { text: draft.load(text, ents), draft };
}

const emptyLetter = (): Letter => ({
  writing: blank(),
  reply: null,
  privateOn: false,
  publicWriting: blank(),
});

export const emptyDesk = (): Desk => ({ letter: emptyLetter(), edit: null, failedEdit: null });

/** What others get; nothing of a text that can't be seen. */
export const encode = ({ text, draft }: Writing): EncodedDraft =>
  isBlankText(text) ? { text: '', ents: [] } : draft.encode(text, (id) => findEmoji(id)?.alt);

/** As far as everybody may read it. */
export const publicText = ({ letter }: Desk): EncodedDraft =>
  encode(isPrivateLetter(letter) ? letter.publicWriting : letter.writing);

export const deskWith = (text: EncodedDraft): Desk => ({
  ...emptyDesk(),
  letter: { ...emptyLetter(), writing: loaded(text) },
});

export const isPrivateLetter = ({ privateOn, reply }: Letter): boolean =>
  privateOn || (reply !== null && isPrivateMessage(reply));

/** Private messages with the same person. */
const inSameThread = (a: MessageRecord | null, b: MessageRecord | null): boolean =>
  !!a?.private_thread && a.private_thread === b?.private_thread;

const isFree = ({ letter, edit }: Desk): boolean => !edit && letter.writing.text === '';

const withFailedEdit = (desk: Desk): Desk =>
  desk.failedEdit && isFree(desk) ? { ...desk, edit: desk.failedEdit, failedEdit: null } : desk;

/** What was written in private reaches nobody else: the public text takes its place. */
function readdress(desk: Desk, change: Partial<Pick<Letter, 'reply' | 'privateOn'>>): Desk {
  const before = desk.letter;
  const after = { ...before, ...change };
  const isHidden = isPrivateLetter(before);
  const staysAmongThem =
    isPrivateLetter(after) &&
    (!before.reply || !isPrivateMessage(before.reply) || inSameThread(before.reply, after.reply));
  if (isHidden && !staysAmongThem) {
    after.writing = before.publicWriting;
    after.publicWriting = blank();
  } else if (!isHidden && isPrivateLetter(after)) after.publicWriting = before.writing;
  return { ...desk, letter: after };
}

/** The text in the field. */
export const writingOn = ({ letter, edit }: Desk): Writing => (edit ?? letter).writing;

export function write(desk: Desk, writing: Writing): Desk {
  const { letter, edit } = desk;
  if (edit) return { ...desk, edit: { ...edit, writing } };
  return withFailedEdit({ ...desk, letter: { ...letter, writing } });
}

/** A text that was begun elsewhere goes on in the letter, before or after what stands there. */
export function joinLetter(desk: Desk, text: string, place: 'before' | 'after'): Desk {
  const { letter } = desk;
  const { writing } = letter;
  if (isBlankText(text)) return desk;
  const parts = place === 'before' ? [text, writing.text] : [writing.text, text];
  const whole = parts.filter((part) => !isBlankText(part)).join('\n');
  return { ...desk, letter: { ...letter, writing: { ...writing, text: whole } } };
}

export const setPrivate = (desk: Desk, privateOn: boolean): Desk => readdress(desk, { privateOn });

function beginEdit(desk: Desk, message: MessageRecord): Desk {
  const { failedEdit } = desk;
  if (failedEdit?.message.id === message.id) return { ...desk, edit: failedEdit, failedEdit: null };
  return { ...desk, edit: { message, writing: loaded(message) } };
}

export const endEdit = (desk: Desk): Desk => withFailedEdit({ ...desk, edit: null });

/** Whoever goes over from editing to answering takes the text along, unless another one waits. */
function beginReply(desk: Desk, reply: MessageRecord): Desk {
  const { edit } = desk;
  const next = readdress({ ...desk, edit: null }, { reply });
  if (!edit || !isBlankText(next.letter.writing.text)) return next;
  if (isPrivateMessage(edit.message) && !inSameThread(edit.message, reply)) return next;
  return { ...next, letter: { ...next.letter, writing: edit.writing } };
}

export const endReply = (desk: Desk): Desk => withFailedEdit(readdress(desk, { reply: null }));

/** The message that the screen wants answered or changed; one of them at most. */
export interface Target {
  reply: MessageRecord | null;
  editing: MessageRecord | null;
}

export function aim(desk: Desk, before: Target, { reply, editing }: Target): Desk {
  if (editing) return beginEdit(desk, editing);
  if (reply) return beginReply(desk, reply);
  const { edit, letter } = desk;
  if (before.editing) return edit?.message.id === before.editing.id ? endEdit(desk) : desk;
  return before.reply && letter.reply?.id === before.reply.id ? endReply(desk) : desk;
}

/**
 * After a new message: what went along with it is gone, unless it was changed meanwhile. What stays is a text for the
 * same readers, whose custom emoji are plain ones from then on.
 */
export function afterSending(desk: Desk, { text, replyTo, isPrivate }: Envelope): Desk {
  const { letter } = desk;
  const isGone = isBlankText(letter.writing.text) || encode(letter.writing).text === text;
  const writing = isGone ? blank() : blank(stripMarks(letter.writing.text));
  if (!isGone && isPrivateLetter(letter)) return { ...desk, letter: { ...letter, writing } };
  return withFailedEdit({
    ...desk,
    letter: {
      writing,
      reply: letter.reply?.id === replyTo?.id ? null : letter.reply,
      privateOn: letter.privateOn && !isPrivate,
      publicWriting: blank(),
    },
  });
}

export const withFailed = (desk: Desk, failedEdit: Edit): Desk =>
  withFailedEdit({ ...desk, failedEdit });

function writeAgain(desk: Desk, writing: Writing, { replyTo, isPrivate }: Omit<Envelope, 'text'>) {
  const letter = { ...emptyLetter(), writing, reply: replyTo };
  const privateOn = isPrivate && !isPrivateLetter(letter);
  return { ...desk, letter: { ...letter, privateOn } };
}

/** A text that the server refused is written once more, if the field is free. */
export function takeBack(desk: Desk, message: MessageRecord, reply: MessageRecord | null): Desk {
  if (!isFree(desk)) return desk;
  const isPrivate = isPrivateMessage(message);
  return writeAgain(desk, loaded(message), { replyTo: reply, isPrivate });
}

/** What was to go along with a file that can't be sent. It joins a newer text only where everybody reads both. */
export function giveBack(desk: Desk, { text, ...along }: Envelope): Desk {
  if (isBlankText(text)) return desk;
  if (isFree(desk)) return writeAgain(desk, blank(text), along);
  const isOpen = !along.isPrivate && !isPrivateLetter(desk.letter);
  return isOpen ? joinLetter(desk, text, 'before') : desk;
}

/** A newer copy of a message, which may be the one that is answered or changed. */
export function renewMessage(desk: Desk, message: MessageRecord): Desk {
  const { letter, edit } = desk;
  if (edit?.message.id === message.id && edit.message !== message) {
    return message.kind === 'deleted' ? endEdit(desk) : { ...desk, edit: { ...edit, message } };
  }
  if (letter.reply?.id !== message.id || letter.reply === message) return desk;
  return { ...desk, letter: { ...letter, reply: message } };
}

/** For readers who may be others than before: nothing private stays. */
export function withoutSecrets(desk: Desk): Desk {
  const { edit, failedEdit, letter } = desk;
  const isPublic = (one: Edit | null) => one && !isPrivateMessage(one.message);
  return {
    edit: isPublic(edit) ? edit : null,
    failedEdit: isPublic(failedEdit) ? failedEdit : null,
    letter: isPrivateLetter(letter) ? { ...emptyLetter(), writing: letter.publicWriting } : letter,
  };
}
