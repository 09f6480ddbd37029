import { useCallback, useEffect, useRef, useState } from 'react';
import { router } from '@/lib/navigation';
import type { ChatRecord, MessageRecord } from '@/lib/records';
import { canOpenUserProfile } from '@/lib/sender-lookup';
import { useStore } from '@/lib/store';
import { useVisit } from '../../kit';
import { type SenderHistory, type SenderHistoryLoader, startSenderHistory } from './sender-history';

/** The people to whom the timeline is limited. */
export interface SenderScope {
  ids: readonly string[];
  /** In the order of the ids; "" where the name isn't known. */
  names: readonly string[];
}

/** The person's name in the newest of these messages. */
const nameIn = (messages: readonly MessageRecord[] | undefined, id: string): string | undefined =>
  messages?.findLast(({ sender }) => sender.id === id)?.sender.name;

/**
 * Limits the timeline to some people while the screen is mounted. `sender`: an id from the address.
 * The name comes from their messages, since a link could claim any name.
 */
export function useSenderScope(chat: ChatRecord, myId: string, sender = '') {
  const visit = useVisit();
  const [chosen, setChosen] = useState<SenderScope | null>(null);
  const [count, setCount] = useState(0);
  /** The `sender` that the user has replaced. It is about to be removed from the address. */
  const [dropped, setDropped] = useState('');
  if (dropped && dropped !== sender) setDropped('');
  const isNamed = canOpenUserProfile({ id: sender }) && sender !== dropped;
  const scope: SenderScope | null = isNamed ? { ids: [sender], names: [] } : chosen;

  const ids = scope?.ids.join(',') ?? '';
  const { id: chatId, role, private_to: privateTo = 'staff', cleared_seq: cleared } = chat;
  const key = ids && [chatId, myId, ids, count, role, privateTo, cleared || 0].join(':');

  const reload = useCallback(() => setCount((before) => before + 1), []);
  const choose = (next: SenderScope | null) => {
    setChosen(next);
    reload();
    if (!sender) return;
    setDropped(sender);
    const isHere = visit();
    if (isHere) router.run((bound) => bound.setParams({ sender: '' }), isHere);
  };
  const end = () => choose(null);

  const [held, setHeld] = useState<SenderHistory>();
  const loader = useRef<SenderHistoryLoader>(undefined);
  useEffect(() => {
    if (!key) return undefined;
    const mine = startSenderHistory({
      key,
      chatId,
      senderIds: ids.split(','),
      publish: setHeld,
      onReset: reload,
    });
    loader.current = mine;
    return () => {
      mine.stop();
      loader.current = undefined;
    };
  }, [key, chatId, ids, reload]);

  const history = held?.key === key ? held : undefined;
  const writtenBefore = useStore(({ msgs }) => ids && nameIn(msgs[chatId], ids));
  const [name] = scope?.names ?? [];
  return {
    /** A single person is named as in their messages. */
    scope:
      scope?.ids.length === 1
        ? { ...scope, names: [nameIn(history?.messages, ids) ?? writtenBefore ?? name ?? ''] }
        : scope,
    key,
    /** Undefined until the first request has started. */
    history,
    loader,
    choose,
    end,
    reload,
  };
}

export type SenderScopeState = ReturnType<typeof useSenderScope>;
