/*
 * Lists a community's API keys, each with a button to revoke it, and offers a row to create one if
 * that is allowed. Creation has a single busy flag, while deletions are tracked by id, so that
 * each row shows its own state. The list isn't edited here: a deletion calls `reload`, and a new
 * key goes to the caller through `onCreated`.
 */
import { ActivityIndicator } from 'react-native';
import { t } from '@/i18n';
import type { ApiKeyRecord } from '@/lib/records';
import { askFirst, Row, Section, useChange, useChanges } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { createKey, deleteKey } from './access-calls';
import { Entry } from './Entry';

interface ApiKeysProps {
  chatId: string;
  keys: ApiKeyRecord[];
  canAdd: boolean;
  /** A new key is being shown. Prevents a double tap from creating another one. */
  isTold: boolean;
  /** Gets the whole key, which the server sends only once. */
  onCreated: (key?: string) => void;
  reload: () => void;
}

export function ApiKeys({ chatId, keys, canAdd, isTold, onCreated, reload }: ApiKeysProps) {
  const theme = useTheme();
  const [isCreating, change] = useChange();
  const [deleting, changeKey] = useChanges();
  const create = () => {
    if (isTold) return;
    // `onCreated` gets undefined if the key was made but the answer with it was lost. The caller
    // has to handle that case.
    void change(() => createKey(chatId), { done: onCreated });
  };
  // The key counts as busy only once the owner has agreed, so declining the question leaves its
  // row as it was.
  const revoke = async (id: string) => {
    const isAgreed = await askFirst(
      t('chat.access.revokeKeyId'),
      t('chat.access.anySystemUsingThisKeyWillStopId'),
      { text: t('admin.chat.deleteId'), style: 'destructive' },
      t('admin.backDevices'),
    );
    if (isAgreed) await changeKey(id, () => deleteKey(chatId, id), { done: reload });
  };
  return (
    <Section title={t('chat.access.apiKeysId')}>
      {keys.map(({ id, name, prefix }) => (
        <Entry
          key={id}
          title={name}
          sub={prefix ? `${prefix}…` : undefined}
          action={t('chat.access.revokeKeyId')}
          isBusy={deleting.has(id)}
          onDelete={() => void revoke(id)}
        />
      ))}
      {canAdd && (
        <Row
          icon="plus"
          chevron={false}
          title={t('chat.access.createAKeyId')}
          right={isCreating && <ActivityIndicator color={theme.accent} />}
          onPress={create}
        />
      )}
    </Section>
  );
}
