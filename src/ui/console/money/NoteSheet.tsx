import { useEffect, useEffectEvent, useState } from 'react';
import { t } from '@/i18n';
import { isSettledAlready } from '@/lib/error-texts';
import { toast, useToast } from '@/lib/toast';
import { Button, Input, Sheet, SheetTitle, useChange } from '../../kit';
import { sheetBody } from '../../money/sheet-body';
import { decided } from '../decided';

/** A decision that is sent with a note. */
export interface NoteRequest {
  /** Identifies the decision and its subject. A draft of the note is kept for each. */
  key: string;
  about: { list: 'payouts' | 'kyc'; id: string };
  title: string;
  send: (note: string) => Promise<unknown>;
}

interface NoteSheetProps {
  asked: NoteRequest | null;
  /** The newest list shows that it has been decided. */
  isSettled: boolean;
  onClose: () => void;
  reload: () => void;
}

/** Asks for a note. An unsent note is kept for the same decision, and shown for no other. */
export function NoteSheet({ asked, isSettled, onClose, reload }: NoteSheetProps) {
  const [notes, setNotes] = useState<Readonly<Record<string, string>>>({});
  const [isSending, change] = useChange();
  const write = (key: string, note: string) => setNotes((all) => ({ ...all, [key]: note }));
  const note = asked ? (notes[asked.key] ?? '') : '';

  const isOver = asked !== null && isSettled && !isSending;
  const end = useEffectEvent(() => {
    const isTold = useToast.getState().notice?.kind === 'ok'; // that notice says more
    if (!isTold) toast(t('privateRequests.alreadyDecided'));
    onClose();
  });
  useEffect(() => {
    if (isOver) end();
  }, [isOver]);

  const outcome = decided(t('admin.doneAds'), reload);
  const send = ({ key, send: sendNote }: NoteRequest) =>
    void change(() => sendNote(note.trim()), {
      ...outcome,
      done: (answer, stays) => {
        write(key, '');
        onClose();
        outcome.done(answer, stays);
      },
      failed: (error, stays) => {
        outcome.failed(error, stays);
        if (isSettledAlready(error)) onClose();
      },
    });
  return (
    <Sheet
      keyboardAware
      open={asked !== null}
      locked={isSending}
      onClose={onClose}
      accessibilityLabel={asked?.title}
      bodyStyle={sheetBody}
      footer={
        asked && (
          <Button title={t('admin.confirmMoney')} loading={isSending} onPress={() => send(asked)} />
        )
      }
    >
      {asked && (
        <>
          <SheetTitle>{asked.title}</SheetTitle>
          <Input
            multiline
            placeholder={t('admin.noteOptionalMoney')}
            maxLength={300}
            value={note}
            onChangeText={(text) => write(asked.key, text)}
          />
        </>
      )}
    </Sheet>
  );
}
