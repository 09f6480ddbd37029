import { useState } from 'react';
import { t } from '@/i18n';
import { chatTitle } from '@/i18n/server';
import { ask } from '@/lib/ask';
import type { ChatRecord } from '@/lib/records';
import { useStore } from '@/lib/store';
import { CommunityPage } from '../../common/CommunityPage';
import { Empty, ScreenAwaited, useFailureNotice, useIsLate, useLoad } from '../../kit';
import { loadCourse } from '../progress';
import { CourseTools } from './CourseTools';
import { isConverting } from './use-conversion-watch';

/** Where a community's course is managed. */
export function ManageCourse({ id }: { id: string }) {
  const title = useStore(({ chats }) => chats[id] && chatTitle(chats[id]));
  return (
    <CommunityPage id={id} title={t('course.manageCourseId')} subtitle={title}>
      {(chat) => <Course key={id} chat={chat} />}
    </CommunityPage>
  );
}

/**
 * How long the page waits for the month's figures. Later, they would push the lessons away from
 * under a finger.
 */
const PATIENCE_MS = 700;

function Course({ chat }: { chat: ChatRecord }) {
  const load = useLoad(chat.id, () => loadCourse(chat.id));
  const report = useLoad(chat.id, () => ask('GET /chats/:id/course/report', { id: chat.id }));
  const { loaded, reload } = load;
  const isReady = loaded.kind === 'ready';
  const isWatched = isReady && loaded.value.lessons.some(isConverting);
  // While a video converts, the course is loaded again anyway, so a failure isn't shown.
  useFailureNotice(isWatched ? { kind: 'loading' } : loaded);
  const isLate = useIsLate(isReady, PATIENCE_MS);
  const [isOpen, setOpen] = useState(false);
  if (!isOpen && isReady && (isLate || report.loaded.kind !== 'loading')) setOpen(true);

  if (!isReady || !isOpen) return <ScreenAwaited loaded={loaded} retry={reload} />;
  if (!loaded.value.can_manage) return <Empty icon="lock" title={t('api.admin_only')} />;
  return <CourseTools chat={chat} course={loaded.value} load={load} report={report} />;
}
