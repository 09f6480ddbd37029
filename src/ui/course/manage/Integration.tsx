/*
 * Loads the saved group, lets it be edited as text and saves it. `typed` is null until something
 * is typed, so the field shows the saved group before an edit and again after a save. Saving shows
 * the server's answer here and then has the parent load the course again.
 */
import { useState } from 'react';
import { t } from '@/i18n';
import { ask } from '@/lib/ask';
import { carryOut } from '@/lib/carry-out';
import { toast } from '@/lib/toast';
import { Button, Input, Txt, useChange, useLoad } from '../../kit';
import { Box } from './Box';

interface IntegrationProps {
  chatId: string;
  /** Loads the course again, since the group's lessons were added or removed. */
  reload: () => void;
}

/**
 * The group of an external academy from which the course takes lessons. Renders nothing if the
 * server doesn't offer that.
 */
export function Integration({ chatId, reload }: IntegrationProps) {
  const { loaded, show } = useLoad(chatId, () =>
    ask('GET /chats/:id/course/integration', { id: chatId }),
  );
  const [typed, setTyped] = useState<string | null>(null);
  const [isSaving, change] = useChange();
  // A ready value can come with a failure, so both are checked. This return must stay below the
  // hooks, which React needs in the same order on every render.
  if (loaded.kind !== 'ready' || loaded.failure !== undefined) return null;
  const saved = loaded.value.group ?? '';
  const text = typed ?? saved;
  // Text of spaces alone becomes '' and is sent as null, like an emptied field. Spaces around an
  // unchanged group make no difference: the trimmed text equals `saved` and the button stays
  // disabled.
  const group = text.trim();
  const save = () =>
    change(
      () =>
        carryOut('PUT /chats/:id/course/integration', {
          id: chatId,
          body: { group: group || null },
        }),
      {
        // Clearing `typed` makes the field show the group from the answer instead of the text as
        // typed.
        done: (answer, stays) => {
          show(answer);
          setTyped(null);
          reload();
          if (stays()) toast(t('admin.savedMoney'));
        },
      },
    );
  return (
    <Box title={t('course.links.academyTitle')}>
      <Txt size={13} dim={2}>
        {t('course.links.academyHelp')}
      </Txt>
      <Input
        ltr
        code
        value={text}
        onChangeText={setTyped}
        placeholder={t('course.links.academyGroup')}
        editable={!isSaving}
        maxLength={120}
      />
      <Button
        small
        title={t('course.links.saveAcademy')}
        disabled={group === saved}
        loading={isSaving}
        onPress={() => void save()}
      />
    </Box>
  );
}
