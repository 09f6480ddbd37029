/*
 * Collects the answers that a community wants before someone joins, and sends them. The form comes
 * from the server, while what the user types lives in filledForms under the community's id, so
 * both the inputs and the send step work from the same kept state. After sending, the outcome
 * decides: a settled one clears the kept answers, a renewed demand for the form loads the
 * questions again, and the others go through followJoin.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { followJoin, isChatId, joinChat, type Unsettled } from '@/lib/discovery';
import { toast } from '@/lib/toast';
import {
  Button,
  Empty,
  goBack,
  Header,
  Input,
  SafeKeyboardScrollView,
  Screen,
  ScreenAwaited,
  Txt,
  useChange,
  useLoad,
} from '../kit';
import {
  answerTo,
  fetchJoinForm,
  type Filled,
  filledForms,
  isComplete,
  type JoinForm,
  joiningOf,
} from './answers';
import { RulesCard } from './RulesCard';

/** A community's questions and rules for those who want to join. */
export function JoinAnswers({ id }: { id: string }) {
  const isCommunity = isChatId(id);
  const { loaded, reload } = useLoad(isCommunity ? id : null, () => fetchJoinForm(id), {
    stays: true,
  });
  const form = loaded.kind === 'ready' ? loaded.value : null;
  return (
    <Screen>
      <Header title={t('joinform.beforeYouJoinId')} subtitle={form?.title} />
      {!isCommunity ? (
        <Empty icon="alert" title={t('private.unavailableChat')} />
      ) : form ? (
        <Questions id={id} form={form} reload={reload} />
      ) : (
        <ScreenAwaited loaded={loaded} retry={reload} />
      )}
    </Screen>
  );
}

interface QuestionsProps {
  id: string;
  form: JoinForm;
  /** Loads the questions again, since they may have changed. */
  reload: () => void;
}

const LONGEST_ANSWER = 500;

function Questions({ id, form, reload }: QuestionsProps) {
  const [filled, fill] = filledForms.useForm(id);
  const { isSending, send } = useSending(id, reload);
  // Spreads the answers that filledForms holds now, not those of the last render, so that two
  // changes in quick succession both survive. With { A: 'x' } kept, typing 'y' under B gives { A:
  // 'x', B: 'y' }.
  const answer = (question: string, text: string) =>
    fill({ answers: { ...filledForms.read(id).answers, [question]: text } });
  return (
    <SafeKeyboardScrollView bottomOffset={24} contentContainerStyle={styles.content}>
      {form.questions.map((question, index) => (
        <View key={`${index} ${question}`} style={styles.question}>
          <Txt w="bold" textFlow="content">
            {question}
          </Txt>
          <Input
            multiline
            maxLength={LONGEST_ANSWER}
            placeholder={t('joinform.yourAnswerId')}
            accessibilityLabel={question}
            value={answerTo(filled, question)}
            onChangeText={(text) => answer(question, text)}
          />
        </View>
      ))}
      {form.rules ? (
        <RulesCard
          rules={form.rules}
          hasAccepted={filled.hasAccepted}
          onChange={(hasAccepted) => fill({ hasAccepted })}
        />
      ) : null}
      {form.review && (
        <Txt size={13} dim={2}>
          {t('joinform.theCommunityOwnerReviewsYourAnswersBeforeId')}
        </Txt>
      )}
      <Button
        title={t(form.review ? 'joinform.sendRequestId' : 'explore.joinExplore')}
        disabled={!isComplete(form, filled)}
        loading={isSending}
        onPress={() => send(form, filled)}
      />
    </SafeKeyboardScrollView>
  );
}

/** Sends the request to join, and opens what follows. */
function useSending(id: string, reload: () => void) {
  const [isSending, change] = useChange();

  // Only a pending request leaves the screen, as nothing more can be done here. The other two
  // kinds show an error and stay.
  const tell = ({ kind }: Unsettled) => {
    if (kind === 'pending') {
      toast(t('joinform.yourAnswersWereSubmittedWellLetYouKnow'));
      goBack();
    } else if (kind === 'banned') toast(t('academy.youreBannedFromThisGroupHandle'), 'err');
    else toast(t('joinform.thisCommunityIsForSubscribersOnlyId'), 'err');
  };

  const send = (form: JoinForm, filled: Filled) =>
    void change(
      async (stays) => {
        const outcome = await joinChat(id, joiningOf(form, filled));
        // The kept answers go only when the request has been taken. After any other outcome or a
        // thrown error they remain, so the user needn't type them again.
        if (outcome.kind === 'member' || outcome.kind === 'pending') filledForms.forget(id);
        if (outcome.kind !== 'join_form') return followJoin(id, outcome, 'step', stays);
        // The server still wants the form, so the questions may differ from those on screen.
        // Answers to unchanged questions reappear, because they are kept by question text.
        // Throwing the refusal makes the change end as a failure instead of as a finished step.
        reload();
        throw outcome.refusal;
      },
      {
        done: (left, stays) => {
          // What followJoin left unsettled is told only while the user is still here. Otherwise
          // goBack would act on a different screen.
          if (left && stays()) tell(left);
        },
      },
    );
  return { isSending, send };
}

const styles = StyleSheet.create({
  content: { gap: 18, padding: 16 },
  question: { gap: 8 },
});
