import { t } from '@/i18n';
import { CommunityPage } from '../../common/CommunityPage';
import { CommunitySecurity } from './CommunitySecurity';
import { PlatformLog } from './PlatformLog';

/** In place of a chat's id: the log of all communities, for the platform's staff. */
const PLATFORM = '__platform__';

export const Security = ({ id }: { id: string }) =>
  id === PLATFORM ? (
    <PlatformLog />
  ) : (
    <CommunityPage
      id={id}
      title={t('security.title')}
      may={({ isTeam }) => isTeam}
      // Groups can be looked after from outside: the server knows by whom.
      outside={<CommunitySecurity id={id} />}
    >
      {() => <CommunitySecurity id={id} />}
    </CommunityPage>
  );
