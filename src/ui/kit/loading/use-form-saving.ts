import { useEffect, useRef } from 'react';
import { t } from '@/i18n';
import { toast } from '@/lib/toast';
import { useChange } from './use-load';

/**
 * For a form that closes once it is saved. `edits` are all its values: if they have changed since
 * they were sent, it stays open. `close` is called only while the user is still on the screen.
 */
export function useFormSaving(
  ...edits: readonly unknown[]
): [
  isSaving: boolean,
  save: <Answer>(work: () => Promise<Answer>, close: (answer: Answer) => void) => void,
] {
  const [isSaving, change] = useChange();
  const latest = useRef(edits);
  useEffect(() => {
    latest.current = edits;
  });
  return [
    isSaving,
    (work, close) =>
      void change(work, {
        done: (answer, stays) => {
          if (!stays()) return;
          if (latest.current.every((part, index) => part === edits[index])) close(answer);
          else toast(t('common.savedSoFar'));
        },
      }),
  ];
}
