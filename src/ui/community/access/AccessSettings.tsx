/*
 * Builds the owner's page for a community's access. One load supplies all sections. They send
 * their own requests and ask for a reload, while the entrance switches also patch the loaded value
 * at once through `show`. A created key or an added source ends in `tell`, which opens the sheet
 * with the secret or says that it couldn't be shown. Without the feature for external
 * integrations, existing keys and sources can still be seen and deleted, but none can be added.
 */
import { useState } from 'react';
import { t } from '@/i18n';
import { useFeature } from '@/lib/features';
import type { AccessSourceRecord, NewSourceAnswer } from '@/lib/records';
import { copyOut } from '@/lib/share/links';
import { openPage } from '@/lib/share/open-page';
import { CommunityPage } from '../../common/CommunityPage';
import { Row, SafeScrollView, Section, ScreenAwaited, showDialog, useLoad } from '../../kit';
import { loadAccess, type NewSource } from './access-calls';
import { AddSourceSheet } from './AddSourceSheet';
import { ApiKeys } from './ApiKeys';
import { Entrance } from './Entrance';
import { type Secret, SecretSheet } from './SecretSheet';
import { Sources } from './Sources';

/** The owner sets who may join without paying, and how the platform knows who has paid. */
export const AccessSettings = ({ id }: { id: string }) => (
  <CommunityPage
    id={id}
    title={t('chat.access.integrationsAndSubscribersId')}
    may={({ canRunCommunity }) => canRunCommunity}
  >
    {() => <Access key={id} chatId={id} />}
  </CommunityPage>
);

/** A secret that the server sends only once. Without `value` if that answer was lost. */
type News = Pick<Secret, 'title' | 'note'> & Partial<Pick<Secret, 'value'>>;

/**
 * Also used without a value, when the key was lost and only its title is needed.
 */
const SIGNING_KEY = {
  title: 'chat.access.signingKeyId',
  note: 'chat.access.addItToYourServerToVerifyId',
} as const;
const HOOK = {
  title: 'chat.access.shopifyWebhookUrlId',
  note: 'chat.access.addItToTheWebhookSettingsInId',
} as const;

/** The secret that the other side needs for a new source; null if there is none. */
function newsOf(added: NewSourceAnswer | AccessSourceRecord): News | null {
  if ('signing_secret' in added && added.signing_secret) {
    return { ...SIGNING_KEY, value: added.signing_secret };
  }
  // A listed source can carry its hook address too, so a shop's address can be shown even if the
  // first answer was lost.
  if (added.hook_url) return { ...HOOK, value: added.hook_url };
  // What is left has neither secret. An entry with an `id` is the listed source itself, found
  // after the answer was lost. For a lookup this means that a signing key existed and can't be
  // shown any more, so the title goes out without a value. A shop gives null, and no message.
  return 'id' in added && added.kind !== 'shopify' ? SIGNING_KEY : null;
}

function Access({ chatId }: { chatId: string }) {
  const { loaded, reload, show } = useLoad(chatId, () => loadAccess(chatId));
  const canAdd = useFeature('integrations_external');
  // Kept here because keys and sources share one sheet, and above the early return below, so that
  // the secret outlasts a reload that shows the waiting state. Closing the sheet drops it.
  const [secret, setSecret] = useState<Secret | null>(null);
  const [added, setAdded] = useState<NewSource['kind'] | null>(null);
  if (loaded.kind !== 'ready') return <ScreenAwaited loaded={loaded} retry={reload} />;
  const { keys, sources, docs_url: docsUrl, community_id: communityId } = loaded.value;
  // A value opens the sheet, news without a value opens a dialog, and null shows nothing. The
  // reload follows in all three cases, because the new entry exists on the server even when its
  // secret was lost.
  const tell = (news: News | null) => {
    if (news?.value) setSecret({ ...news, value: news.value });
    else if (news) void showDialog(t(news.title), t('chat.access.keyWasNotShown'));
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
            onAdd={canAdd ? setAdded : undefined}
          />
        )}
        <Section title={t('chat.access.forDevelopersId')}>
          {!!docsUrl && (canAdd || keys.length > 0) && (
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
        kind={canAdd ? added : null}
        onClose={() => setAdded(null)}
        onAdded={(answer) => {
          // Closes the form, so that it isn't left open together with the sheet for the secret.
          setAdded(null);
          tell(newsOf(answer));
        }}
      />
      <SecretSheet secret={secret} onClose={() => setSecret(null)} />
    </>
  );
}
