import { useFocusEffect } from 'expo-router/react-navigation';
import { useCallback, useEffect, useEffectEvent, useState } from 'react';
import { awaitApproval, beginLink, closeLink } from '@/lib/device-link-desktop';
import { errText } from '@/lib/error-texts';

export type LinkCode =
  | { kind: 'asking' }
  | { kind: 'ready'; id: string; code: string }
  | { kind: 'failed'; text: string }
  /** Computers can't be linked at the moment. */
  | { kind: 'off' };

/** A code to type on the phone, and the wait for the phone's approval. `retry` begins anew, with another code. */
export function useLinkCode(retry: () => void): LinkCode {
  const [link, setLink] = useState<LinkCode>({ kind: 'asking' });
  const retryNow = useEffectEvent(retry);
  const fail = (text: string) => setLink({ kind: 'failed', text });

  useFocusEffect(
    useCallback(() => {
      let isWanted = true;
      let lifetime: ReturnType<typeof setTimeout> | undefined;
      setLink((old) => (old.kind === 'off' ? old : { kind: 'asking' }));
      beginLink(null, null).then(
        (answer) => {
          if (!isWanted) return;
          if ('code' in answer && answer.code) {
            setLink({ kind: 'ready', id: answer.id, code: answer.code });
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

  const id = link.kind === 'ready' ? link.id : null;
  useEffect(() => {
    if (id === null) return undefined;
    return awaitApproval(id, { failed: fail, lapsed: () => retryNow() });
  }, [id]);

  return link;
}
