/*
 * Shows the questions asked about a course's lessons, under a switch between those awaiting a
 * reply and all. The screen holds the filter, and the list below loads the questions for it. While
 * another filter loads, the list goes on showing the last result for a short time. Marking a
 * question changes the shown list after the server has accepted it, and loads it again in either
 * case.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { ask } from '@/lib/ask';
import { carryOut } from '@/lib/carry-out';
import type { LessonQuestionRecord } from '@/lib/records';
import {
  Empty,
  Header,
  LongList,
  RowGuard,
  Screen,
  ScreenAwaited,
  Steps,
  TextColumn,
  useChanges,
  useFailureNotice,
  useIsLate,
  useLoad,
  useScreenBottomPadding,
} from '../../kit';
import { QuestionCard } from './QuestionCard';

/**
 * The switch shows the values in this order, and the `Filter` type is derived from them, so a new
 * value belongs here first.
 */
const FILTERS = ['awaiting', 'all'] as const;
type Filter = (typeof FILTERS)[number];

const filterLabel = (filter: Filter) =>
  t(filter === 'all' ? 'chats.all' : 'course.questions.awaitingReply');

/**
 * The estimated height of a card, which the list uses for rows that it hasn't measured yet.
 */
const USUAL_CARD = 190;
/** How long the last filter's questions stay, so that a fast answer causes no empty page. */
const PATIENCE_MS = 400;

/** Students' questions about moments of the lessons, for those who manage the course. */
export function Questions({ id }: { id: string }) {
  const [filter, setFilter] = useState<Filter>('awaiting');
  return (
    <Screen>
      <Header title={t('course.manage.studentQuestions')} />
      <TextColumn>
        <Steps
          evenly
          values={FILTERS}
          value={filter}
          onChange={setFilter}
          accessibilityLabel={t('course.manage.studentQuestions')}
          label={filterLabel}
        />
      </TextColumn>
      <QuestionList id={id} filter={filter} />
    </Screen>
  );
}

function QuestionList({ id, filter }: { id: string; filter: Filter }) {
  const paddingBottom = useScreenBottomPadding();
  // The key names both the chat and the filter, since the answer depends on both.
  const { loaded, reload, show } = useLoad(`${id} ${filter}`, async () => {
    // Only "all" is sent by name; for the awaiting questions the request carries no status.
    const query = { status: filter === 'all' ? filter : undefined };
    return (await ask('GET /chats/:id/questions', { id, query })).questions;
  });
  useFailureNotice(loaded);
  const [changing, change] = useChanges();
  // The last settled result together with its filter, so that the text for an empty list fits the
  // questions shown and not the filter just chosen.
  const [last, setLast] = useState({ loaded, filter });
  // Sets state while rendering, which React permits for a component's own state. The comparison
  // with `last.loaded` is needed: without it, each render would cause another.
  if (loaded.kind !== 'loading' && loaded !== last.loaded) setLast({ loaded, filter });
  const isLate = useIsLate(loaded.kind === 'loading', PATIENCE_MS);
  // Within the patience time the old result stays; after it, the loading state itself is shown. At
  // the first load `last` also holds a loading state, so the waiting screen appears at once.
  const shown = loaded.kind === 'loading' && !isLate ? last : { loaded, filter };
  if (shown.loaded.kind !== 'ready') return <ScreenAwaited loaded={loaded} retry={reload} />;

  // The question's id is also the name of the change, which is how `changing.has` finds the card
  // that is busy.
  const mark = ({ id: marked }: LessonQuestionRecord, answered: boolean) =>
    change(
      marked,
      async () => {
        try {
          await carryOut('POST /questions/:id/answered', { id: marked, body: { answered } });
        } finally {
          // Runs after a success and after a failure, and the error still reaches `change`.
          reload();
        }
      },
      {
        // Under "all" the question stays with its new mark; under "awaiting" it leaves the list.
        done: () =>
          show((all) =>
            filter === 'all'
              ? all.map((one) => (one.id === marked ? { ...one, answered } : one))
              : all.filter((one) => one.id !== marked),
          ),
      },
    );
  return (
    <LongList
      data={shown.loaded.value}
      extraData={changing}
      keyExtractor={(question) => question.id}
      renderItem={({ item }) => (
        <RowGuard of={item}>
          <QuestionCard
            chatId={id}
            question={item}
            isChanging={changing.has(item.id)}
            onMark={(answered) => void mark(item, answered)}
          />
        </RowGuard>
      )}
      estimatedItemSize={USUAL_CARD}
      ListEmptyComponent={
        <Empty
          icon="question"
          title={t(
            shown.filter === 'all'
              ? 'course.questions.noQuestionsYetId'
              : 'course.questions.noQuestionsAwaitingAReplyId',
          )}
          sub={t('course.questions.studentsCanAskQuestionsAboutAnyMomentId')}
        />
      }
      contentContainerStyle={{ paddingTop: 12, paddingBottom }}
      style={styles.list}
    />
  );
}

const styles = StyleSheet.create({ list: { flex: 1 } });
