import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { cardForm } from '../chat/card-form';
import {
  Announced,
  Button,
  Caption,
  ChipChoice,
  ChipStrip,
  Header,
  Input,
  SafeKeyboardScrollView,
  Screen,
} from '../kit';
import { useTheme } from '../theme';
import { OptionFields } from './OptionFields';
import {
  DURATIONS,
  EMPTY_POLL,
  hintOf,
  inputOf,
  isPosted,
  isReady,
  LONGEST_EXPLANATION,
  LONGEST_QUESTION,
} from './poll-form';
import { PollSwitches } from './PollSwitches';

const usePollForm = cardForm({ kind: 'polls', empty: EMPTY_POLL, inputOf, isPosted });

/** Where a poll or a quiz is written. */
export function NewPoll({ chatId }: { chatId: string }) {
  const theme = useTheme();
  const { form, change, isPosting, post } = usePollForm(chatId);
  const hint = hintOf(form);
  const { quiz } = form;

  return (
    <Screen>
      <Header title={t(quiz ? 'poll.newQuizNew' : 'poll.newPollNew')} />
      <SafeKeyboardScrollView bottomOffset={24} contentContainerStyle={styles.form}>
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

        <View style={styles.foot}>
          <Announced size={13.5} color={theme.danger}>
            {hint && t(hint)}
          </Announced>
          <Button
            title={t(quiz ? 'poll.postQuizNew' : 'poll.postPollNew')}
            disabled={!isReady(form)}
            loading={isPosting}
            onPress={post}
          />
        </View>
      </SafeKeyboardScrollView>
    </Screen>
  );
}

const styles = StyleSheet.create({
  form: { gap: 8, paddingHorizontal: 16 },
  wide: { marginHorizontal: -16 },
  foot: { gap: 10, marginTop: 16 },
});
