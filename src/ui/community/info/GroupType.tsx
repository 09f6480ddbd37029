/*
 * Shows who can join a chat as a row that opens a sheet with the choices. A choice closes the
 * sheet and is saved at once, without a button to confirm. The row's value and the selected option
 * are read from the chat and not from local state, so they follow the chat's own record. During
 * the save, a spinner takes the place of the value.
 */
import { useState } from 'react';
import { ActivityIndicator } from 'react-native';
import { t } from '@/i18n';
import type { ChatRecord, Visibility } from '@/lib/records';
import { Row, RowCard, RowChoice, Sheet, useChange } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { saveProfile } from './save-profile';
import { VISIBILITIES, visibilitySummary } from './summaries';

/** Sets who can join. */
export function GroupType({ chat }: { chat: ChatRecord }) {
  const theme = useTheme();
  const [isOpen, setOpen] = useState(false);
  const [isChanging, change] = useChange();
  const title = t('chat.info.whoCanJoinId');
  const choose = (visibility: Visibility) => {
    setOpen(false);
    // Passes only the visibility, so the rest of the profile isn't part of this change.
    void change(() => saveProfile(chat.id, { visibility }));
  };
  return (
    <>
      <RowCard>
        <Row
          icon="lock"
          title={t('chatErgonomics.groupType')}
          sub={title}
          chevron={false}
          value={isChanging ? undefined : visibilitySummary(chat)}
          right={isChanging && <ActivityIndicator color={theme.accent} />}
          accessibilityState={{ busy: isChanging }}
          onPress={() => {
            // The row isn't disabled during a save, so this check is what keeps a second choice
            // from overlapping the first.
            if (!isChanging) setOpen(true);
          }}
        />
      </RowCard>
      <Sheet open={isOpen} onClose={() => setOpen(false)} accessibilityLabel={title}>
        <RowChoice
          actsAtOnce
          label={title}
          options={VISIBILITIES.map(([value, name, sub]) => ({
            value,
            title: t(name),
            sub: t(sub),
          }))}
          value={chat.visibility ?? null}
          onChange={choose}
        />
      </Sheet>
    </>
  );
}
