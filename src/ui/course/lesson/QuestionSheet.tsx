/*
 * Lets the user write a question about one second of a lesson and sends it, with the option to put
 * it to the chat's assistant as well. `moment` from the owner opens and closes the sheet. A change
 * of it is noticed during rendering, which empties the text and counts up `form` for a new
 * question. After a successful send the sheet asks its owner to close and shows a toast.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { duration } from '@/i18n/format';
import { LRM } from '@/i18n/text';
import { useAssistant } from '@/lib/assistant';
import type { LessonPlayRecord } from '@/lib/records';
import { toast } from '@/lib/toast';
import { Button, GrowIn, Input, Row, Sheet, Switch, Txt, useChange } from '../../kit';
import { sendQuestion } from './send-question';

interface QuestionSheetProps {
  lesson: LessonPlayRecord['lesson'];
  /** The second that the question is about. Null closes the sheet. */
  moment: number | null;
  onClose: () => void;
}

/** Asks a question about a moment of the lesson. It is posted in the community's chat. */
export function QuestionSheet({ lesson, moment, onClose }: QuestionSheetProps) {
  // No chat is passed while the sheet is closed.
  const assistant = useAssistant(moment === null ? null : lesson.chat_id, 'ask');
  const [text, setText] = useState('');
  // Not reset with the text, so the switch keeps its position for the next question.
  const [asksAssistant, setAsksAssistant] = useState(false);
  const [isSending, change] = useChange();
  const question = text.trim();
  const [shown, setShown] = useState(moment);
  // The number of the question, passed along with it. A second try from the same opened sheet
  // carries the same number, and opening the sheet again gives another.
  const [form, setForm] = useState(0);
  // Setting state here makes React render again before the old text can be seen. `shown` then
  // equals `moment`, which ends the repetition.
  if (moment !== shown) {
    setShown(moment);
    if (moment !== null) {
      setText(''); // a new question starts empty
      setForm(form + 1);
    }
  }

  // A moment of 75.8 is shown as 75 seconds, while the question is sent with the unrounded value.
  const title = t('course.lesson.questionAtLid', {
    arg1: LRM + duration(Math.floor(moment ?? 0)),
  });
  // `ask_bot` also requires an assistant, since the switch may still be on from a time when there
  // was one.
  const send = () =>
    change(
      () =>
        sendQuestion(
          lesson,
          { t: moment ?? 0, text: question, ask_bot: assistant !== null && asksAssistant },
          form,
        ),
      {
        done: () => {
          onClose();
          toast(t('course.lesson.yourQuestionWasPostedInTheCommunityLid'));
        },
      },
    );
  return (
    <Sheet
      open={moment !== null}
      onClose={onClose}
      locked={isSending}
      keyboardAware
      accessibilityLabel={title}
      footer={
        <Button
          title={t('course.lesson.sendQuestionLid')}
          disabled={question === ''}
          loading={isSending}
          onPress={() => void send()}
        />
      }
    >
      <View style={styles.form}>
        <Txt w="bold" size={17}>
          {title}
        </Txt>
        <Input
          autoFocus
          multiline
          value={text}
          onChangeText={setText}
          placeholder={t('course.lesson.writeYourQuestionLid')}
          maxLength={1500}
          style={styles.field}
        />
      </View>
      <GrowIn isOpen={assistant !== null}>
        {assistant && (
          <Row
            title={t('features.askInLesson', { name: assistant.name })}
            right={<Switch value={asksAssistant} onValueChange={setAsksAssistant} />}
          />
        )}
      </GrowIn>
    </Sheet>
  );
}

const styles = StyleSheet.create({
  form: { paddingHorizontal: 16, paddingBottom: 12, gap: 12 },
  field: { minHeight: 110, textAlignVertical: 'top' },
});
