import { t } from '@/i18n';
import { CommunityPage } from '../../common/CommunityPage';
import { CommunitySecurity } from './CommunitySecurity';
import { PlatformLog } from './PlatformLog';

/** This id opens the log of all communities, for the platform's staff. */
const PLATFORM = '__platform__';

export const Security = ({ id }: { id: string }) =>
  id === PLATFORM ? (
    <PlatformLog />
  ) : (
    <CommunityPage
      id={id}
      title={t('security.title')}
      may={({ isTeam }) => isTeam}
      // Users outside the group may manage its security. The server knows who may.
      outside={<CommunitySecurity id={id} />}
    >
      {() => <CommunitySecurity id={id} />}
    </CommunityPage>
  );
