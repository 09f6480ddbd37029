/*
 * Lets staff add, change and delete the programs in a list, with one form that serves new and
 * existing entries. Pressing a row copies its entry into the form; saving or deleting sends the
 * form's content, and the answer replaces the list on the screen. `running` holds the method being
 * sent, which locks the form and picks the button that shows progress. A failure goes to
 * `refused`, so the typed text stays in the form.
 */
import { useRef, useState } from 'react';
import { StyleSheet, type TextInput, View } from 'react-native';
import { t, type TextKey } from '@/i18n';
import { ask } from '@/lib/ask';
import { carryOut } from '@/lib/carry-out';
import type { CaptureCategory, CaptureRuleRecord } from '@/lib/records';
import { ConsolePage } from '../../common/ConsolePage';
import {
  Button,
  ChipChoice,
  FocusArea,
  Hint,
  LabelledInput,
  Row,
  SafeKeyboardScrollView,
  ScreenAwaited,
  Section,
  showDialog,
  useFailureNotice,
  useLoad,
  useNamedChange,
} from '../../kit';
import { refused } from '../decided';

/** Programs that record or share a screen. The computers of students look for them. */
export const CapturePrograms = () => (
  <ConsolePage title={t('deviceLink.rules')}>
    <Programs />
  </ConsolePage>
);

/**
 * The order here is the order of the chips in the form.
 */
const CATEGORIES: readonly (readonly [CaptureCategory, TextKey])[] = [
  ['recording', 'deviceLink.recording'],
  ['meeting', 'deviceLink.meeting'],
  ['remote', 'deviceLink.remote'],
  ['call', 'deviceLink.call'],
  ['share', 'deviceLink.share'],
];

/**
 * A category that isn't in the table is shown as its raw value, so a row still has something to
 * read.
 */
const categoryLabel = (category: CaptureCategory): string => {
  const known = CATEGORIES.find(([one]) => one === category);
  return known ? t(known[1]) : category;
};

/**
 * Also the mark of an empty form: `begin` compares with this very object, so clear the form by
 * passing `BLANK` and not a copy of it.
 */
const BLANK: CaptureRuleRecord = { process: '', label: '', category: 'recording' };

/**
 * One to 90 letters, digits, underscores, spaces or the listed signs, then `.exe` in either case.
 * 'my tool.EXE' passes; a path with a slash or a bare '.exe' doesn't. The field's limit of 94 is
 * these 90 characters plus the four of the ending.
 */
const PROCESS = /^[\w .()+!-]{1,90}\.exe$/i;
const isComplete = ({ process, label }: CaptureRuleRecord): boolean =>
  label.trim() !== '' && PROCESS.test(process.trim());

function Programs() {
  const { loaded, reload, show } = useLoad('programs', () => ask('GET /admin/capture-programs'), {
    untilDenied: true,
  });
  useFailureNotice(loaded);
  const [rule, setRule] = useState(BLANK);
  /** The form edits a program of the list, whose file name can't change. */
  const [isEditing, setEditing] = useState(false);
  // Focus goes to the label and not to the file name, since the latter can't be edited for an
  // existing program.
  const nameField = useRef<TextInput>(null);
  const [running, change] = useNamedChange();
  // Must stay below all the hooks: the list becomes ready in a later render, and React needs the
  // same hooks in each one.
  if (loaded.kind !== 'ready') return <ScreenAwaited loaded={loaded} retry={reload} />;
  const { version, rules } = loaded.value;
  const isBusy = running !== null;

  // Fills the form and sets its mode together. A row's entry turns editing on, which locks the
  // file name and shows the delete and cancel buttons; `BLANK` turns it off.
  const begin = (next: CaptureRuleRecord) => {
    setRule(next);
    setEditing(next !== BLANK);
  };
  const send = (method: 'PUT' | 'DELETE') => {
    const { process, label, category } = rule;
    // The address of an entry uses the trimmed name in lower case: ' My Tool.EXE ' is sent to 'my
    // tool.exe'.
    const known = { process: process.trim().toLowerCase() };
    const body = { process, label, category };
    const work = () =>
      method === 'PUT'
        ? carryOut('PUT /admin/capture-programs/:process', { ...known, body })
        : carryOut('DELETE /admin/capture-programs/:process', known);
    void change(method, work, {
      // Both requests answer with the programs, so the list is replaced without another load. The
      // form is then emptied, which also ends the editing of a program just deleted.
      done: (programs) => {
        show(programs);
        begin(BLANK);
      },
      failed: refused(reload),
    });
  };
  // Deleting needs a second confirmation. It is offered only while editing, so the file name comes
  // from the list and needs no check by `isComplete`.
  const remove = () =>
    showDialog(t('deviceLink.ruleDelete'), rule.label, [
      { text: t('security.cancel'), style: 'cancel' },
      { text: t('deviceLink.ruleDelete'), style: 'destructive', onPress: () => send('DELETE') },
    ]);

  return (
    <SafeKeyboardScrollView contentContainerStyle={styles.content}>
      <FocusArea>
        {version != null && <Hint>{t('deviceLink.ruleVersion', { version })}</Hint>}
        <Section>
          <View style={styles.form}>
            <LabelledInput
              ltr
              code
              label={t('deviceLink.ruleProcess')}
              maxLength={94}
              editable={!isEditing && !isBusy}
              value={rule.process}
              onChangeText={(process) => setRule({ ...rule, process })}
            />
            <LabelledInput
              ref={nameField}
              label={t('deviceLink.ruleLabel')}
              maxLength={80}
              editable={!isBusy}
              value={rule.label}
              onChangeText={(label) => setRule({ ...rule, label })}
            />
            <ChipChoice
              label={t('deviceLink.rules')}
              options={CATEGORIES.map(([one, text]) => [one, t(text)] as const)}
              value={rule.category}
              onChange={(category) => !isBusy && setRule({ ...rule, category })}
            />
            <Button
              title={t('deviceLink.ruleSave')}
              loading={running === 'PUT'}
              disabled={isBusy || !isComplete(rule)}
              onPress={() => send('PUT')}
            />
            {isEditing && (
              <View style={styles.more}>
                <Button
                  small
                  kind="secondary"
                  title={t('deviceLink.ruleDelete')}
                  loading={running === 'DELETE'}
                  disabled={isBusy}
                  onPress={() => void remove()}
                />
                <Button
                  small
                  kind="ghost"
                  title={t('security.cancel')}
                  disabled={isBusy}
                  onPress={() => begin(BLANK)}
                />
              </View>
            )}
          </View>
        </Section>
        <Section>
          {rules.map((one) => (
            <Row
              key={one.process}
              title={one.label}
              sub={one.process}
              value={categoryLabel(one.category)}
              onPress={() => {
                // A change of the form during sending would be lost, because success empties the
                // form.
                if (isBusy) return;
                begin(one);
                nameField.current?.focus(); // the form may be scrolled out of sight
              }}
            />
          ))}
        </Section>
      </FocusArea>
    </SafeKeyboardScrollView>
  );
}

const styles = StyleSheet.create({
  content: { paddingTop: 8 },
  form: { padding: 16, gap: 12 },
  more: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
});
