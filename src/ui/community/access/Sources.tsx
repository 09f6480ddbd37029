/*
 * Lists a community's sources, each with a detail line and a button to delete it, and offers a row
 * for each kind that can be added. Adding only passes the chosen kind to the caller, which opens
 * the form. Deleting runs here, from the question through the request to the reload, and is
 * tracked by id, so that one row's deletion doesn't block the others.
 */
import { t } from '@/i18n';
import { LRM } from '@/i18n/text';
import type { AccessSourceRecord } from '@/lib/records';
import { copyOut } from '@/lib/share/links';
import { askFirst, Row, Section, useChanges } from '../../kit';
import { deleteSource, type NewSource } from './access-calls';
import { Entry } from './Entry';

interface SourcesProps {
  chatId: string;
  sources: AccessSourceRecord[];
  /** Missing if none can be added. */
  onAdd?: (kind: NewSource['kind']) => void;
  reload: () => void;
}

/**
 * Gives the second line of an entry. A shop shows its days of access: 30 gives the text for 30
 * days per payment, while 0, null or a missing number gives the one for permanent access. Another
 * kind shows its address, or no second line if it has none.
 */
function detailOf({ kind, access_days, url }: AccessSourceRecord): string | undefined {
  if (kind !== 'shopify') return url ?? undefined;
  const days = access_days ?? 0;
  return days === 0
    ? t('chat.access.permanentAccessAfterPaymentId')
    : t('chat.access.daysOfAccessPerPaymentId', { LRM, access_days: days });
}

/** The shops and sites that tell who has paid. */
export function Sources({ chatId, sources, onAdd, reload }: SourcesProps) {
  const [deleting, change] = useChanges();
  const remove = async (id: string) => {
    const isAgreed = await askFirst(
      t('chat.access.deleteSourceId'),
      t('chat.access.existingSubscriptionsWillRemainActiveThisSourceId'),
      { text: t('admin.chat.deleteId'), style: 'destructive' },
      t('admin.backDevices'),
    );
    // The reload waits for the deletion to succeed, so the entry stays listed until then.
    if (isAgreed) await change(id, () => deleteSource(chatId, id), { done: reload });
  };
  return (
    <Section title={t('chat.access.sourcesId')}>
      {sources.map((source) => {
        // With a hook address, a press on the entry copies it, so the owner can get it again
        // later. Without one, the entry has no press action.
        const { id, name, hook_url: hookUrl } = source;
        return (
          <Entry
            key={id}
            title={name}
            sub={detailOf(source)}
            action={t('chat.access.deleteSourceId')}
            isBusy={deleting.has(id)}
            onPress={hookUrl ? () => void copyOut(hookUrl) : undefined}
            onDelete={() => void remove(id)}
          />
        );
      })}
      {onAdd && (
        <Row
          icon="plus"
          chevron={false}
          title={t('chat.access.addShopifyId')}
          onPress={() => onAdd('shopify')}
        />
      )}
      {onAdd && (
        <Row
          icon="link"
          chevron={false}
          title={t('chat.access.addACheckFromMyPlatformId')}
          onPress={() => onAdd('lookup')}
        />
      )}
    </Section>
  );
}
