/*
 * Shows the loaded students as cards and fetches more on request. The list doesn't store students:
 * `extend` gets a function that merges a new page into the overview, and the result comes back
 * through the `overview` prop.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { ask } from '@/lib/ask';
import type { SecurityOverviewRecord } from '@/lib/records';
import {
  Button,
  Empty,
  FocusArea,
  LongList,
  RowGuard,
  TextColumn,
  useScreenBottomPadding,
} from '../../kit';
import { StudentCard } from './StudentCard';
import { withMoreStudents } from './students';
import { MORE, type Supervision } from './use-supervision';

/**
 * A rough height for the list to plan with. Flags and buttons make real cards differ.
 */
const USUAL_CARD = 320;

interface StudentListProps {
  id: string;
  overview: SecurityOverviewRecord;
  supervision: Supervision<SecurityOverviewRecord>;
}

export function StudentList({ id, overview, supervision }: StudentListProps) {
  const paddingBottom = useScreenBottomPadding();
  // `next` is where the following page starts. Without it, the list has no footer and thus no
  // button for more.
  const { students, next, can_ban: canBan } = overview;
  const { isBusy, running, extend } = supervision;
  const showMore = () =>
    extend(async () => {
      // `next` is set here, because the button that leads here is drawn only then.
      const page = await ask('GET /chats/:id/security', { id, query: { after: next! } });
      // The merge receives the overview as `shown` instead of using the `students` of this render,
      // which may be older than the answer.
      return (shown) => withMoreStudents(shown, page);
    });
  // `running` isn't part of the students, so it is passed as `extraData` to let the cards' buttons
  // follow it. While a page loads, it equals `MORE` and the footer's button shows that.
  return (
    <FocusArea style={styles.area}>
      <LongList
        data={students}
        keyExtractor={({ user }) => user.id}
        renderItem={({ item }) => (
          <RowGuard of={item}>
            <TextColumn>
              <StudentCard chatId={id} student={item} canBan={canBan} supervision={supervision} />
            </TextColumn>
          </RowGuard>
        )}
        extraData={running}
        recycleItems
        estimatedItemSize={USUAL_CARD}
        ListEmptyComponent={<Empty icon="devices" title={t('security.noStudents')} />}
        ListFooterComponent={
          next ? (
            <TextColumn>
              <View style={styles.more}>
                <Button
                  kind="secondary"
                  title={t('security.loadMore')}
                  loading={running === MORE}
                  disabled={isBusy}
                  onPress={showMore}
                />
              </View>
            </TextColumn>
          ) : null
        }
        contentContainerStyle={{ paddingBottom }}
        style={styles.area}
      />
    </FocusArea>
  );
}

const styles = StyleSheet.create({ area: { flex: 1 }, more: { padding: 12 } });
