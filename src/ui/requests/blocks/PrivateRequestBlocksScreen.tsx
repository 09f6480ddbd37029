/*
 * Guards the list of a group's blocked senders. The store gives the account, the group's title and
 * the right to manage; only with that right and a known account is GroupBlocks mounted, so nothing
 * is requested for others. The header stays in both cases.
 */
import { t } from '@/i18n';
import { isInPrivateTeam } from '@/lib/private-requests';
import { useStore } from '@/lib/store';
import { OnceSynced } from '../../common/OnceSynced';
import { Empty, Header, Screen } from '../../kit';
import { GroupBlocks } from './GroupBlocks';

/** For a group's team: the people who may not write requests to it any more. */
export function PrivateRequestBlocksScreen({ id }: { id: string }) {
  const account = useStore(({ me }) => me?.id);
  const title = useStore(({ chats }) => chats[id]?.title);
  const mayManage = useStore(({ chats }) => isInPrivateTeam(chats[id]));
  // The key joins both ids, as in `a:g`. Another account or group therefore mounts a new list, and
  // no state of the old one carries over.
  return (
    <Screen>
      <BlocksHeader subtitle={title} />
      {mayManage && account !== undefined ? (
        <GroupBlocks key={`${account}:${id}`} id={id} account={account} />
      ) : (
        <OnceSynced>
          <Empty icon="lock" title={t('privateRequests.staffOnly')} />
        </OnceSynced>
      )}
    </Screen>
  );
}

const BlocksHeader = ({ subtitle }: { subtitle: string | undefined }) => (
  <Header title={t('privateRequests.blocksTitle')} subtitle={subtitle} />
);
