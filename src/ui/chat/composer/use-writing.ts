import { useEffect, useState } from 'react';
import { Draft, type EncodedDraft, findEmoji, stripMarks } from '@/lib/emoji';
import type { MessageRecord } from '@/lib/records';
import { sessionMap } from '@/lib/store/session-memory';
import { isBlankText, isPrivateTarget, sameTarget, type Target, textAfter } from './rules';

/** A text with the custom emoji that its marks stand for. */
export interface Writing {
  text: string;
  draft: Draft;
}

const blank = (text = ''): Writing => ({ text, draft: new Draft() });

function load({ text, ents }: MessageRecord): Writing {
  const draft = new Draft();
  return { text: draft.load(text, ents), draft };
}

/** What others get; nothing of a text that can't be seen. */
export const encode = ({ text, draft }: Writing): EncodedDraft =>
  isBlankText(text) ? { text: '', ents: [] } : draft.encode(text, (id) => findEmoji(id)?.alt);

/** A rebuilt composer (the user's role has changed, say) goes on with what stands in the one it replaces. */
const onScreen = sessionMap<string, { target: Target | null; writing: Writing }>();

function firstWriting(chatId: string, target: Target | null): Writing {
  const old = onScreen.get(chatId);
  if (old && sameTarget(old.target, target)) return old.writing;
  return target?.kind === 'edit' ? load(target.message) : blank();
}

interface FailedEdit {
  message: MessageRecord;
  writing: Writing;
}

/**
 * The text in the field, and the message it answers or changes. An edit that the server didn't take comes back
 * as soon as the field is free.
 */
export function useWriting(
  chatId: string,
  { reply, editing }: Record<'reply' | 'editing', MessageRecord | null>,
  isPrivate: boolean,
) {
  const [failed, setFailed] = useState<FailedEdit | null>(null);
  const asked: Target | null = editing
    ? { kind: 'edit', message: editing }
    : reply && { kind: 'reply', message: reply };
  const [shown, setShown] = useState(asked);
  const [writing, setWriting] = useState(() => firstWriting(chatId, asked));

  const isBack = shown?.kind === 'edit' && shown.message.id === failed?.message.id;
  const returned: Target | null =
    failed && (isBack || writing.text === '') ? { kind: 'edit', message: failed.message } : null;
  const target = asked ?? returned;
  if (!sameTarget(shown, target)) {
    const fate = textAfter(shown, target);
    setShown(target);
    if (fate === 'drop') setWriting(blank());
    if (target && fate === 'load') {
      const isFailed = target.message.id === failed?.message.id;
      setWriting(isFailed ? failed.writing : load(target.message));
    }
    if (isBack) setFailed(null); // the user went on to something else
  }

  const staysPrivate = isPrivate || isPrivateTarget(target);
  useEffect(() => {
    // Who reads private texts may be just what has changed.
    if (staysPrivate) onScreen.delete(chatId);
    else onScreen.set(chatId, { target, writing });
  });
  useEffect(() => () => void onScreen.delete(chatId), [chatId]);

  return {
    target,
    writing,
    setText: (text: string) => setWriting(({ draft }) => ({ text, draft })),
    /** Nothing is left of the text; with `only`, unless something else was written meanwhile. */
    clear: (only?: string) =>
      setWriting((now) => (only === undefined || encode(now).text === only ? blank() : now)),
    /** After something else was sent: emoji in the text that stays are plain ones from then on. */
    startAnew: () => setWriting(({ text }) => blank(stripMarks(text))),
    /** The user is done with the returned edit. */
    forgetFailed: () => setFailed(null),
    bringBack: setFailed,
  };
}
