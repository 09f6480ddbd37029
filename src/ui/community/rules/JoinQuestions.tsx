/*
 * Loads a community's join form, lets an admin edit it, and saves it. `LoadedForm` waits for the
 * server's values and passes them to `QuestionsForm`, which keeps only the edits and lays them
 * over those values for display. Saving loads the form once more, applies the same edits, sends
 * the whole form and syncs the store. Only then does the screen show a toast and close.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { ask } from '@/lib/ask';
import { insist } from '@/lib/carry-out';
import type { JoinFormRecord } from '@/lib/records';
import { syncIfSoon } from '@/lib/store';
import { toast } from '@/lib/toast';
import { CommunityPage } from '../../common/CommunityPage';
import {
  AddButton,
  Button,
  Caption,
  goBack,
  IconButton,
  Input,
  SafeKeyboardScrollView,
  ScreenAwaited,
  Txt,
  useFormSaving,
  useLoad,
} from '../../kit';
import { SwitchLine } from '../../kit/choices/SwitchLine';
import { radius, useTheme } from '../../kit/look/theme';

/**
 * Limits only the button for adding; if the server held more questions, they would still be shown.
 */
const MOST = 3;
const LONGEST_QUESTION = 200;
const LONGEST_RULES = 2000;

/** Edits the questions and rules for people who want to join. */
export const JoinQuestions = ({ id }: { id: string }) => (
  <CommunityPage
    id={id}
    title={t('chat.joinform.joinQuestionsId')}
    may={({ canSetJoinForm }) => canSetJoinForm}
  >
    {() => <LoadedForm chatId={id} />}
  </CommunityPage>
);

/**
 * Used for the first display and again on each save.
 */
const loadForm = async (chatId: string): Promise<JoinFormRecord> =>
  (await ask('GET /chats/:id/join-form', { id: chatId })).form;

function LoadedForm({ chatId }: { chatId: string }) {
  const { loaded, reload } = useLoad(chatId, () => loadForm(chatId));
  return loaded.kind === 'ready' ? (
    <QuestionsForm chatId={chatId} held={loaded.value} />
  ) : (
    <ScreenAwaited loaded={loaded} retry={reload} />
  );
}

interface QuestionsFormProps {
  chatId: string;
  /** The server's values. Edits stay when these are loaded again. */
  held: JoinFormRecord;
}

function QuestionsForm({ chatId, held }: QuestionsFormProps) {
  // Holds only the fields that were changed. The others keep following `held`, and `save` can tell
  // which ones to lay over the newest values.
  const [edited, setEdited] = useState<Partial<JoinFormRecord>>({});
  // False at first, so opening the form focuses no question. `autoFocus` acts when a field
  // appears, so setting this later affects only the added field.
  const [hasAdded, setHasAdded] = useState(false);
  const [isSaving, sendForm] = useFormSaving(edited);
  // Later parts win: the server's values, then one empty field if there are no questions, then the
  // edits. After that empty field is removed, `edited.questions` is an empty list and no field is
  // left.
  const { questions, rules, review } = {
    ...held,
    questions: held.questions.length > 0 ? held.questions : [''],
    ...edited,
  };
  // The questions count as one field: changing the text of one stores the whole list.
  const edit = (part: Partial<JoinFormRecord>) => setEdited({ ...edited, ...part });
  // If only `rules` was edited, the questions sent are the ones the server has now, not the ones
  // shown on the screen.
  const save = async () => {
    // Another admin may have changed the other fields meanwhile.
    const now = { ...(await loadForm(chatId)), ...edited };
    // Blank questions are dropped here, so an empty field isn't sent: `['  ', ' Why? ', '']`
    // becomes `['Why?']`. The list may end up empty.
    const form: JoinFormRecord = {
      questions: now.questions.map((text) => text.trim()).filter((text) => text !== ''),
      rules: now.rules.trim(),
      review: now.review,
    };
    // `enabled` reaches the button's callback as `isOn` and chooses the text of the toast.
    const { enabled } = await ask('PUT /chats/:id/join-form', { id: chatId, body: form });
    await syncIfSoon(); // updates the chat's record
    return enabled;
  };
  return (
    <SafeKeyboardScrollView contentContainerStyle={styles.form}>
      <Txt dim={2}>{t('chat.joinform.anyoneWhoWantsToJoinAnswersTheseId')}</Txt>
      <Caption>{t('chat.joinform.questionsUpTo3Id')}</Caption>
      {questions.map((question, index) => (
        <Question
          key={index}
          place={index + 1}
          autoFocus={hasAdded}
          value={question}
          onChange={(text) =>
            edit({ questions: questions.map((old, other) => (other === index ? text : old)) })
          }
          onRemove={() => edit({ questions: questions.filter((_, other) => other !== index) })}
        />
      ))}
      {questions.length < MOST && (
        <AddButton
          title={t('chat.joinform.addAQuestionId')}
          onPress={() => {
            setHasAdded(true);
            edit({ questions: [...questions, ''] });
          }}
        />
      )}
      <Caption>{t('chat.joinform.communityRulesId')}</Caption>
      <Input
        multiline
        accessibilityLabel={t('chat.joinform.communityRulesId')}
        placeholder={t('chat.joinform.forExampleNoAdsOrLinksTreatId')}
        maxLength={LONGEST_RULES}
        value={rules}
        onChangeText={(text) => edit({ rules: text })}
        style={styles.rules}
      />
      <Txt size={12.5} dim={3}>
        {t('chat.joinform.ifYouAddRulesMembersMustAcceptId')}
      </Txt>
      <View style={styles.panel}>
        <SwitchLine
          title={t('chat.joinform.reviewAnswersBeforeApprovingId')}
          sub={t('chat.joinform.youllReceiveTheRequestWithTheAnswersId')}
          isOn={review}
          onChange={(isOn) => edit({ review: isOn })}
        />
      </View>
      <Button
        title={t('academy.manage.saveId')}
        loading={isSaving}
        onPress={() =>
          sendForm(
            () => insist(save),
            (isOn) => {
              toast(
                t(
                  isOn
                    ? 'chat.joinform.questionsAndRulesSaved'
                    : 'chat.joinform.questionsTurnedOffPeopleCanJoinDirectlyId',
                ),
              );
              goBack();
            },
          )
        }
      />
    </SafeKeyboardScrollView>
  );
}

interface QuestionProps {
  /** Counted from 1. */
  place: number;
  /** The question was just added. */
  autoFocus: boolean;
  value: string;
  onChange: (text: string) => void;
  onRemove: () => void;
}

/**
 * Keeps no text of its own. The fields are keyed by position, so after a removal the later texts
 * move up into the fields before them, which works because each `value` comes from the form.
 */
function Question({ place, autoFocus, value, onChange, onRemove }: QuestionProps) {
  const theme = useTheme();
  return (
    <View style={styles.question}>
      <Input
        autoFocus={autoFocus}
        maxLength={LONGEST_QUESTION}
        placeholder={t(
          place === 1
            ? 'chat.joinform.forExampleWhatFieldDoYouWorkId'
            : 'chat.joinform.anotherQuestionId',
        )}
        value={value}
        onChangeText={onChange}
        style={styles.field}
      />
      <IconButton
        icon="close"
        label={`${t('EmojiGifPanel.removeEmojigifpanel')} ${place}`}
        color={theme.ink2}
        onPress={onRemove}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  form: { padding: 16, gap: 10 },
  label: { marginTop: 10 },
  question: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  field: { flex: 1, minWidth: 0 },
  rules: { minHeight: 120, textAlignVertical: 'top' },
  panel: { borderRadius: radius.m, overflow: 'hidden', marginVertical: 8 },
});
