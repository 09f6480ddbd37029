/*
 * Draws the form for writing a poll or a quiz and posts it to one chat. The form's state lives in
 * usePollForm, and each field hands change only the part that it edits. The rules in poll-form
 * then decide on every render which hint is shown and whether the form may be posted. Turning on
 * quiz mode changes the titles and adds the field for an explanation.
 */
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { cardForm } from '../common/card-form';
import { CardScreen } from '../common/CardScreen';
import { Caption, ChipChoice, ChipStrip, Input } from '../kit';
import { OptionFields } from './OptionFields';
import {
  DURATIONS,
  EMPTY_POLL,
  hintOf,
  inputOf,
  isReady,
  LONGEST_EXPLANATION,
  LONGEST_QUESTION,
  postPoll,
} from './poll-form';
import { PollSwitches } from './PollSwitches';

/**
 * Built outside the component, so that each render calls the same hook. inputOf turns the form
 * into the request body, which postPoll sends.
 */
const usePollForm = cardForm({ kind: 'poll', empty: EMPTY_POLL, inputOf, send: postPoll });

/** The form for a new poll or quiz. */
export function NewPoll({ chatId }: { chatId: string }) {
  const { form, change, isPosting, post } = usePollForm(chatId);
  // Null doesn't mean that the form is ready: a short question or too few options block posting
  // through isReady without any hint.
  const hint = hintOf(form);
  const { quiz } = form;

  return (
    <CardScreen
      title={t(quiz ? 'poll.newQuizNew' : 'poll.newPollNew')}
      problem={hint && t(hint)}
      postTitle={t(quiz ? 'poll.postQuizNew' : 'poll.postPollNew')}
      isReady={isReady(form)}
      isPosting={isPosting}
      onPost={post}
    >
      <Caption>{t('poll.questionNew')}</Caption>
      <Input
        autoFocus
        multiline
        maxLength={LONGEST_QUESTION}
        placeholder={t('course.lesson.writeYourQuestionLid')}
        value={form.question}
        onChangeText={(question) => change({ question })}
      />

      <Caption>{t(quiz ? 'poll.optionsAndCorrectAnswerNew' : 'poll.optionsNew')}</Caption>
      <OptionFields form={form} change={change} />

      <Caption>{t('_layout.settingsLayout')}</Caption>
      <PollSwitches form={form} change={change} />

      {quiz && (
        <>
          <Caption>{t('poll.answerExplanationOptionalNew')}</Caption>
          <Input
            multiline
            maxLength={LONGEST_EXPLANATION}
            placeholder={t('poll.shownAfterAnsweringNew')}
            value={form.explanation}
            onChangeText={(explanation) => change({ explanation })}
          />
        </>
      )}

      <Caption>{t('poll.endsAfterNew')}</Caption>
      <ChipStrip style={styles.wide}>
        <ChipChoice
          label={t('poll.endsAfterNew')}
          options={DURATIONS.map(([seconds, label]) => [seconds, t(label)])}
          value={form.duration}
          onChange={(duration) => change({ duration })}
        />
      </ChipStrip>
    </CardScreen>
  );
}

/**
 * Widens the strip by 16 on both sides, past the padding of the content around it.
 */
const styles = StyleSheet.create({ wide: { marginHorizontal: -16 } });
