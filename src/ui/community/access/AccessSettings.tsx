import { useState } from 'react';
import { t } from '@/i18n';
import { useFeature } from '@/lib/features';
import type { NewSourceAnswer } from '@/lib/records';
import { copyOut } from '@/lib/share/links';
import { openPage } from '@/lib/share/open-page';
import { CommunityPage } from '../../common/CommunityPage';
import { Row, SafeScrollView, Section, ScreenAwaited, useLoad } from '../../kit';
import { loadAccess, type NewSource } from './access-calls';
import { AddSourceSheet } from './AddSourceSheet';
import { ApiKeys } from './ApiKeys';
import { Entrance } from './Entrance';
import { type Secret, SecretSheet } from './SecretSheet';
import { Sources } from './Sources';

/** Who may join without paying, and how the platform learns who has paid elsewhere; for the owner. */
export const AccessSettings = ({ id }: { id: string }) => (
  <CommunityPage
    id={id}
    title={t('chat.access.integrationsAndSubscribersId')}
    may={({ canRunCommunity }) => canRunCommunity}
  >
    {() => <Access key={id} chatId={id} />}
  </CommunityPage>
);

/** What the other side needs to know about a new source. */
function secretOf({ signing_secret: key, hook_url: url }: NewSourceAnswer): Secret | null {
  if (key !== undefined) {
    return {
      title: 'chat.access.signingKeyId',
      note: 'chat.access.addItToYourServerToVerifyId',
      value: key,
    };
  }
  if (url === undefined) return null;
  return {
    title: 'chat.access.shopifyWebhookUrlId',
    note: 'chat.access.addItToTheWebhookSettingsInId',
    value: url,
  };
}

function Access({ chatId }: { chatId: string }) {
  const { loaded, reload, show } = useLoad(chatId, () => loadAccess(chatId));
  const canAdd = useFeature('integrations_external');
  const [secret, setSecret] = useState<Secret | null>(null);
  const [added, setAdded] = useState<{ kind: NewSource['kind']; among: number } | null>(null);
  if (loaded.kind !== 'ready') return <ScreenAwaited loaded={loaded} retry={reload} />;
  const { keys, sources, docs_url: docsUrl, community_id: communityId } = loaded.value;
  // One whose answer was lost has come into the list by itself: a second press would add it twice.
  const isAdding = canAdd && added !== null && added.among >= sources.length;
  const tell = (news: Secret | null) => {
    setSecret(news);
    reload();
  };
  return (
    <>
      <SafeScrollView>
        <Entrance
          chatId={chatId}
          access={loaded.value}
          onChange={(change) => show((shown) => ({ ...shown, ...change }))}
          reload={reload}
        />
        {(canAdd || keys.length > 0) && (
          <ApiKeys
            chatId={chatId}
            keys={keys}
            canAdd={canAdd}
            isTold={secret !== null}
            reload={reload}
            onCreated={(key) =>
              tell({
                title: 'chat.access.apiKeyId',
                note: 'chat.access.copyItNowItWontBeShownId',
                value: key,
              })
            }
          />
        )}
        {(canAdd || sources.length > 0) && (
          <Sources
            chatId={chatId}
            sources={sources}
            reload={reload}
            onAdd={canAdd ? (kind) => setAdded({ kind, among: sources.length }) : undefined}
          />
        )}
        <Section title={t('chat.access.forDevelopersId')}>
          {(canAdd || keys.length > 0) && (
            <Row
              icon="doc"
              title={t('chat.access.documentationAndWordpressPluginId')}
              onPress={() => openPage(docsUrl)}
            />
          )}
          <Row
            icon="copy"
            chevron={false}
            title={t('chat.access.communityIdId')}
            sub={communityId}
            onPress={() => void copyOut(communityId)}
          />
        </Section>
      </SafeScrollView>
      <AddSourceSheet
        chatId={chatId}
        kind={isAdding ? added.kind : null}
        onClose={() => setAdded(null)}
        onAdded={(answer) => {
          setAdded(null);
          tell(secretOf(answer));
        }}
      />
      <SecretSheet secret={secret} onClose={() => setSecret(null)} />
    </>
  );
}
