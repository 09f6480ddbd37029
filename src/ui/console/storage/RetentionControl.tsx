import { useState } from 'react';
import { t } from '@/i18n';
import { isRefusal } from '@/lib/api-error';
import { carryOut } from '@/lib/carry-out';
import { errText } from '@/lib/error-texts';
import type { StorageGroupRecord } from '@/lib/records';
import { Announced, Button, LabelledInput, Txt, useChange } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { ExactName } from './ExactName';
import { Panel } from './Panel';
import { readRetention } from './retention';
import { nameOf, retentionText } from './texts';

interface RetentionControlProps {
  group: StorageGroupRecord;
  /** Set while files are being counted or deleted. */
  disabled: boolean;
}

/** Sets how long the group's attachments are kept. */
export function RetentionControl({ group, disabled }: RetentionControlProps) {
  const theme = useTheme();
  /** Undefined after a lost answer: the server may have the old value or the new one. */
  const [saved, setSaved] = useState<number | null | undefined>(group.retention_days ?? null);
  const [text, setText] = useState(() => String(group.retention_days ?? ''));
  const [result, setResult] = useState<'saved' | { error: unknown } | null>(null);
  const [isSaving, change] = useChange();
  const days = readRetention(text);

  const save = () => {
    if (days === undefined) return;
    setResult(null);
    void change(
      () =>
        carryOut('PUT /admin/storage/:id/retention', {
          id: group.chat_id,
          body: { retention_days: days },
        }),
      {
        done: (answer) => {
          setSaved(answer.retention_days === undefined ? days : answer.retention_days);
          setResult('saved');
        },
        failed: (error) => {
          if (!isRefusal(error)) setSaved(undefined);
          setResult({ error });
        },
      },
    );
  };
  return (
    <Panel>
      <ExactName>{nameOf(group)}</ExactName>
      <Txt w="bold">{t('storage.retentionTitle')}</Txt>
      {saved !== undefined && <Txt dim={2}>{retentionText(saved)}</Txt>}
      <LabelledInput
        ltr
        label={t('storage.retentionDays')}
        placeholder={t('storage.retentionForever')}
        keyboardType="number-pad"
        editable={!isSaving && !disabled}
        value={text}
        onChangeText={(typed) => {
          setText(typed);
          setResult(null);
        }}
      />
      <Txt size={13} dim={3}>
        {t('storage.retentionHint')}
      </Txt>
      <Button
        title={t('academy.manage.saveId')}
        loading={isSaving}
        disabled={disabled || days === undefined || days === saved}
        onPress={save}
      />
      <Announced color={result === 'saved' ? theme.ink2 : theme.danger}>
        {result === 'saved' ? t('storage.retentionSaved') : result && errText(result.error)}
      </Announced>
    </Panel>
  );
}
