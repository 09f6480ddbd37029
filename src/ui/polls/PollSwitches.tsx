/*
 * Shows three switches that set how a poll works, each reading the form and sending its change
 * back up. Quiz mode and multiple choices exclude each other, so turning on the quiz goes through
 * asQuiz, which also clears multiple.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { FramedRows, Row, Switch } from '../kit';
import { useTheme } from '../kit/look/theme';
import { asQuiz, type PollForm } from './poll-form';

interface PollSwitchesProps {
  form: PollForm;
  change: (part: Partial<PollForm>) => void;
}

/** How a poll is voted on. */
export function PollSwitches({ form, change }: PollSwitchesProps) {
  // The surface colour lies behind the row for multiple choices, so that it shows through when the
  // row is faded.
  const theme = useTheme();
  // In a quiz the switch for multiple choices is disabled and shown as off, whatever the form
  // holds.
  const { anonymous, multiple, quiz } = form;
  return (
    <FramedRows>
      <Row
        title={t('poll.anonymousPollNew')}
        sub={t('poll.noOneCanSeeWhoVotedForNew')}
        right={<Switch value={anonymous} onValueChange={(on) => change({ anonymous: on })} />}
      />
      <View style={{ backgroundColor: theme.surface }}>
        <View style={quiz && styles.off}>
          <Row
            title={t('poll.multipleChoicesNew')}
            sub={t('poll.eachPersonCanChooseMoreThanOneNew')}
            right={
              <Switch
                disabled={quiz}
                value={multiple && !quiz}
                onValueChange={(on) => change({ multiple: on })}
              />
            }
          />
        </View>
      </View>
      <Row
        title={t('poll.quizModeNew')}
        sub={t('poll.thereIsOneCorrectAnswerOnceSubmittedNew')}
        right={<Switch value={quiz} onValueChange={(on) => change(asQuiz(on))} />}
      />
    </FramedRows>
  );
}

const styles = StyleSheet.create({ off: { opacity: 0.45 } });
