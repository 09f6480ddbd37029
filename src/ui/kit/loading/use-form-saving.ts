import { useEffect, useRef } from 'react';
import { t } from '@/i18n';
import { toast } from '@/lib/toast';
import { useChange } from './use-load';

/**
 * For a form that closes once it is saved. `edits` are all that can be changed in it: when they have changed since it
 * was sent, it stays open with them. `close` is called only while the user is still there.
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
