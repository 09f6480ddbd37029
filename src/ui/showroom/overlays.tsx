/*
 * Offers a row of buttons that open a menu, sheets, dialogs and notices. A single state value
 * names the open menu or sheet, so opening one closes another and null closes whichever is open.
 * Dialogs and notices are plain function calls and leave that state alone. The form sheet has a
 * second state for saving, which locks it until its secondary button ends the attempt.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { toast } from '@/lib/toast';
import {
  Button,
  Input,
  type MenuItem,
  PopMenu,
  Sheet,
  SheetItem,
  SheetTitle,
  showDialog,
  Txt,
} from '../kit';
import { hard, say } from './samples';

/**
 * Built while the module loads, before ask is reached. That works because function declarations
 * are hoisted; as a constant arrow function, ask would throw here.
 */
const ITEMS: MenuItem[] = [
  { title: say.title, icon: 'bell', right: say.value, onPress: () => toast(say.title) },
  { title: say.longTitle, icon: 'users', onPress: () => toast(say.longTitle) },
  { title: say.remove, icon: 'trash', danger: true, divider: true, onPress: ask },
];

/**
 * The follow-up is in the destructive button's own onPress, so callers can ignore the promise.
 * Cancelling has no handler and shows no notice.
 */
function ask(): Promise<number | null> {
  return showDialog(say.question, say.message, [
    { text: say.cancel, style: 'cancel' },
    { text: say.remove, style: 'destructive', onPress: () => toast(say.saved) },
  ]);
}

/**
 * Names which menu or sheet is open; null means none is.
 */
type Shown = 'menu' | 'actions' | 'form' | 'long' | 'kept' | null;

/** What opens above a screen, each with a button that opens it. */
export function Overlays() {
  const [shown, setShown] = useState<Shown>(null);
  // Save sets this and nothing finishes the work by itself, so the form stays loading and locked
  // for as long as one wants to look at it.
  const [isSaving, setIsSaving] = useState(false);
  const close = () => setShown(null);
  // Ends the pretended save as a failure: the lock goes and an error appears, but shown is
  // untouched, so the form stays open with what was typed.
  const fail = () => {
    setIsSaving(false);
    toast(say.failed, 'err');
  };
  // Also makes the footer button of the long sheet, where pressing it closes instead of opening.
  const opens = (name: string, onPress: () => unknown) => (
    <Button small kind="secondary" title={name} onPress={onPress} />
  );
  // The sheet named kept answers a request to close with an error notice and leaves shown as it
  // is. Its one item calls close directly, which is the way out.
  return (
    <View style={styles.buttons}>
      {opens('menu', () => setShown('menu'))}
      {opens('actions', () => setShown('actions'))}
      {opens('form', () => setShown('form'))}
      {opens('long', () => setShown('long'))}
      {opens('kept', () => setShown('kept'))}
      {opens('dialog', ask)}
      {opens('long dialog', () => showDialog(say.longTitle, `${say.hint}\n\n`.repeat(12)))}
      {opens('notice', () => toast(say.saved))}
      {opens('failure', () => toast(say.failed, 'err'))}

      <PopMenu open={shown === 'menu'} onClose={close} items={ITEMS} />
      <Sheet open={shown === 'actions'} onClose={close} accessibilityLabel={say.title}>
        <SheetItem icon="bell" title={say.title} onPress={() => toast(say.saved)} />
        <SheetItem icon="users" title={say.longTitle} onPress={close} />
        <SheetItem icon="trash" title={say.remove} danger onPress={() => void ask()} />
      </Sheet>
      <Sheet
        open={shown === 'form'}
        onClose={close}
        locked={isSaving}
        keyboardAware
        accessibilityLabel={say.title}
        bodyStyle={styles.form}
        footer={
          <>
            <Button title={say.save} loading={isSaving} onPress={() => setIsSaving(true)} />
            <Button kind="secondary" title={say.cancel} onPress={fail} />
          </>
        }
      >
        <SheetTitle>{say.title}</SheetTitle>
        <Input placeholder={say.placeholder} />
      </Sheet>
      <Sheet
        open={shown === 'long'}
        onClose={close}
        bodyStyle={styles.form}
        footer={opens('done', close)}
      >
        {Array.from({ length: 30 }, (_, index) => (
          <Txt key={index}>{`${index + 1}. ${hard.mixedTitle}`}</Txt>
        ))}
      </Sheet>
      {/* Its owner refuses to close it. */}
      <Sheet open={shown === 'kept'} onClose={() => toast(say.failed, 'err')}>
        <SheetItem icon="check" title={say.save} onPress={close} />
      </Sheet>
    </View>
  );
}

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, padding: 16 },
  form: { padding: 16, gap: 12 },
});
