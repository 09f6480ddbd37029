import { t } from '@/i18n';
import { chatTitle } from '@/i18n/server';
import type { ChatRecord } from '@/lib/records';
import { useStore } from '@/lib/store';
import { CommunityPage } from '../../community/CommunityPage';
import { Empty, ScreenAwaited, useFailureNotice, useLoad } from '../../kit';
import { loadCourse } from '../progress';
import { CourseTools } from './CourseTools';

/** Where a community's course is run. */
export function ManageCourse({ id }: { id: string }) {
  const title = useStore(({ chats }) => chats[id] && chatTitle(chats[id]));
  return (
    <CommunityPage id={id} title={t('course.manageCourseId')} subtitle={title}>
      {(chat) => <Course key={id} chat={chat} />}
    </CommunityPage>
  );
}

function Course({ chat }: { chat: ChatRecord }) {
  const load = useLoad(chat.id, () => loadCourse(chat.id));
  const { loaded, reload } = load;
  useFailureNotice(loaded);
  if (loaded.kind !== 'ready') return <ScreenAwaited loaded={loaded} retry={reload} />;
  if (!loaded.value.can_manage) return <Empty icon="lock" title={t('api.admin_only')} />;
  return <CourseTools chat={chat} course={loaded.value} load={load} />;
}
