import type { ReactNode } from 'react';
import { t } from '@/i18n';
import { ApiError } from '@/lib/api-error';
import { errText } from '@/lib/error-texts';
import type { ChatRecord } from '@/lib/records';
import { sync, useStore } from '@/lib/store';
import { Empty, Header, Screen, SettingsLoadState, useLoad } from '../kit';
import { type CommunityRights, useCommunityRights } from './community-rights';

interface CommunityPageProps {
  id: string;
  title: string;
  subtitle?: string;
  /** At the header's end, while the page's content shows. */
  action?: ReactNode;
  /** Whether the user may see the page. Checked on each render, so it closes with the right. */
  may?: (rights: CommunityRights, chat: ChatRecord) => boolean;
  /** Shown instead of a notice to users who aren't in the chat. */
  outside?: ReactNode;
  children: (chat: ChatRecord, rights: CommunityRights) => ReactNode;
}

/** The frame of a screen about one community, also while that is loading or gone. */
export function CommunityPage({
  id,
  title,
  subtitle,
  action,
  may,
  outside,
  children,
}: CommunityPageProps) {
  const chat = useStore(({ chats }) => chats[id]);
  const rights = useCommunityRights(id);
  const isAllowed = chat && rights ? (may?.(rights, chat) ?? true) : false;
  return (
    <Screen>
      <Header title={title} subtitle={subtitle} right={isAllowed ? action : undefined} />
      {!chat || !rights ? (
        <UnknownChat id={id} outside={outside} />
      ) : isAllowed ? (
        children(chat, rights)
      ) : (
        <Empty
          icon="lock"
          title={t(rights.isTeam ? 'api.youDontHavePermissionToDoThis' : 'api.admin_only')}
        />
      )}
    </Screen>
  );
}

/** Replaces a screen's content while the store lacks the chat: it may be loading, or gone. */
export function UnknownChat({ id, outside }: { id: string; outside?: ReactNode }) {
  const { loaded, reload } = useLoad(id, async () => {
    await sync(true);
    if (!useStore.getState().chats[id]) throw missing();
  });
  if (outside !== undefined && loaded.kind === 'failed' && isMissing(loaded.error)) return outside;
  return (
    <SettingsLoadState
      error={
        loaded.kind === 'failed'
          ? tell(loaded.error)
          : loaded.kind === 'ready' // the chat is there, but the screen can't use it
            ? t('private.unavailableChat')
            : null
      }
      retry={reload}
    />
  );
}

const missing = () =>
  useStore.getState().online ? new ApiError(404, 'chat_unavailable') : new ApiError(0, 'offline');

const isMissing = (error: unknown): boolean =>
  error instanceof ApiError && error.code === 'chat_unavailable';

const tell = (error: unknown): string =>
  isMissing(error) ? t('private.unavailableChat') : errText(error);
