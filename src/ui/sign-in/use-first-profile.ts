import { useState } from 'react';
import { isRefusal } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import { carryOut } from '@/lib/carry-out';
import { errText } from '@/lib/error-texts';
import { refreshMe, useStore } from '@/lib/store';
import { typedHandle, useNameCheck } from '../kit';
import { isUsername, SHORTEST_USERNAME } from './username';

const SHORTEST_NAME = 2;

/** The name and the username that an account needs before it can be used. */
export function useFirstProfile() {
  const heldName = useStore(({ me }) => me?.name);
  const heldUsername = useStore(({ me }) => me?.username);
  // The account may load after the screen opens. Its name counts until the user types.
  const [typedName, setName] = useState<string>();
  const [typed, setTyped] = useState('');
  const name = typedName ?? heldName ?? '';
  const hasUsername = !!heldUsername;
  const username = heldUsername || typed;

  const answer = useNameCheck(
    !hasUsername && username.length >= SHORTEST_USERNAME ? username : null,
    (u) => ask('GET /username-check', { query: { u } }),
  );
  const [isSaving, setSaving] = useState(false);
  const [error, setError] = useState('');

  const isFree = isUsername(username) && answer?.ok !== false;
  const canSave = name.trim().length >= SHORTEST_NAME && (hasUsername || isFree);

  /** The shell closes this screen as soon as the account is complete. */
  async function save() {
    if (!canSave || isSaving) return;
    setSaving(true);
    setError('');
    try {
      await carryOut('PATCH /me', {
        body: { name: name.trim(), username: username.trim().toLowerCase() },
      });
      await refreshMe();
    } catch (failure) {
      // After a repeated request, the username may be taken: by the first one.
      if (isRefusal(failure)) await refreshMe().catch(() => null);
      if (useStore.getState().needsProfile) setError(errText(failure));
    }
    setSaving(false);
  }

  return {
    name,
    setName: (text: string) => {
      setName(text);
      setError('');
    },
    username,
    setUsername: (text: string) => {
      setTyped(typedHandle(text));
      setError('');
    },
    hasUsername,
    /** The check of the username. Hidden by an error from saving, which is newer. */
    answer: error === '' ? answer : null,
    canSave,
    isSaving,
    error,
    save: () => void save(),
  };
}
