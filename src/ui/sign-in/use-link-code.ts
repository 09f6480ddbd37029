/*
 * Keeps a link code alive while the screen has focus. The focus effect asks for the code, sets a
 * timer for its end and closes the link on leaving; once the state holds an id, a second effect
 * waits for the approval. Both write failures to the same state, and a new code comes only through
 * the caller's retry.
 */
import { useFocusEffect } from 'expo-router/react-navigation';
import { useCallback, useEffect, useEffectEvent, useState } from 'react';
import { awaitApproval, beginLink, closeLink } from '@/lib/device-link-desktop';
import { errText } from '@/lib/error-texts';

export type LinkCode =
  | { kind: 'asking' }
  | { kind: 'ready'; id: string; code: string }
  | { kind: 'failed'; text: string }
  /** The server doesn't link computers at the moment. */
  | { kind: 'off' };

/**
 * Gets a code to type on the phone, and waits for the phone's approval. `retry` must start again,
 * for another code.
 */
export function useLinkCode(retry: () => void): LinkCode {
  const [link, setLink] = useState<LinkCode>({ kind: 'asking' });
  // Calls the latest retry without being a dependency, so a new retry doesn't by itself restart
  // the wait for approval.
  const retryNow = useEffectEvent(retry);
  const fail = (text: string) => setLink({ kind: 'failed', text });

  // Runs again when retry changes identity, which closes the link and asks anew: the caller must
  // keep it stable between renders.
  useFocusEffect(
    useCallback(() => {
      let isWanted = true;
      let lifetime: ReturnType<typeof setTimeout> | undefined;
      // 'off' stays visible until an answer replaces it, instead of flickering through 'asking'.
      setLink((old) => (old.kind === 'off' ? old : { kind: 'asking' }));
      beginLink(null, null).then(
        (answer) => {
          // After the cleanup, a late answer would start a timer that nothing clears.
          if (!isWanted) return;
          if ('code' in answer && answer.code) {
            setLink({ kind: 'ready', id: answer.id, code: answer.code });
            // A ttl_ms of 60000 asks for the next code after a minute; without one, no timer runs.
            if (answer.ttl_ms) lifetime = setTimeout(retry, answer.ttl_ms);
          } else if ('enabled' in answer) {
            setLink({ kind: answer.enabled ? 'asking' : 'off' });
          }
        },
        (error) => {
          if (isWanted) fail(errText(error));
        },
      );
      return () => {
        isWanted = false;
        clearTimeout(lifetime);
        closeLink();
      };
    }, [retry]),
  );

  // Depending on the id alone, the wait ends as soon as the state is no longer 'ready'.
  const id = link.kind === 'ready' ? link.id : null;
  useEffect(() => {
    if (id === null) return undefined;
    return awaitApproval(id, { failed: fail, lapsed: () => retryNow() });
  }, [id]);

  return link;
}
