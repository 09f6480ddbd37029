/*
 * Decides whose messages the timeline is limited to and runs the loader of their history. A valid
 * sender in the route takes precedence over the people chosen on screen. Scope, access and a
 * reload counter are joined into one key; when it changes, the old loader is stopped and another
 * started, which publishes its history into state.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { router } from '@/lib/navigation';
import type { ChatRecord } from '@/lib/records';
import { canOpenUserProfile } from '@/lib/sender-lookup';
import { type SenderHistory, type SenderHistoryLoader, startSenderHistory } from './sender-history';

/** The people whose messages alone are shown. */
export interface SenderScope {
  ids: readonly string[];
  /** In the order of the ids; "" where the name isn't known. */
  names: readonly string[];
}

interface RouteScope {
  sender?: string;
  senderName?: string;
}

/** The timeline limited to some people, for as long as the screen lives. */
export function useSenderScope(chat: ChatRecord, myId: string, route: RouteScope) {
  const [chosen, setChosen] = useState<SenderScope | null>(null);
  const [count, setCount] = useState(0);
  const { sender, senderName } = route;
  const scope: SenderScope | null =
    sender && canOpenUserProfile({ id: sender })
      ? { ids: [sender], names: senderName ? [senderName] : [] }
      : chosen;

  const ids = scope?.ids.join(',') ?? '';
  const { id: chatId, role, private_to: privateTo = 'staff', cleared_seq: cleared } = chat;
  // Raising `count` is enough to load again: for u2 and u3 the part "u2,u3:0" becomes "u2,u3:1".
  const key = ids && [chatId, myId, ids, count, role, privateTo, cleared || 0].join(':');

  const reload = useCallback(() => setCount((before) => before + 1), []);
  const choose = useCallback(
    (next: SenderScope | null) => {
      setChosen(next);
      reload();
      // The route's sender would otherwise go on hiding the new choice.
      if (sender) router.setParams({ sender: '', senderName: '' });
    },
    [reload, sender],
  );
  const end = useCallback(() => choose(null), [choose]);

  // After a change of key this still holds the former history, so the result below compares the
  // keys before handing it out.
  const [held, setHeld] = useState<SenderHistory>();
  const loader = useRef<SenderHistoryLoader>(undefined);
  // Depends on the joined ids, not the array, so an equal list in a new array doesn't restart the
  // loading.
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

  return {
    scope,
    key,
    /** Undefined until the first answer is on its way. */
    history: held?.key === key ? held : undefined,
    loader,
    choose,
    end,
    reload,
  };
}

export type SenderScopeState = ReturnType<typeof useSenderScope>;
