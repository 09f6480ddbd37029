/*
 * Asks for confirmation before an email address is removed, and lists the groups that would be
 * lost with it. The groups are loaded first, and their ids are sent along with the removal, so the
 * server can refuse if they have changed since. After such a refusal the list loads anew and the
 * user has to confirm again. The parent hears of the result through callbacks, and it closes the
 * window by setting the target to null.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { ActivityIndicator, StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { ApiError } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import { becoming } from '@/lib/deeds';
import { once } from '@/lib/doubt';
import { errText } from '@/lib/error-texts';
import type { ChatReference } from '@/lib/records';
import { sync } from '@/lib/store';
import {
  Announced,
  Button,
  columns,
  FullWindow,
  Header,
  ListTitle,
  SafeScrollView,
  Txt,
  useChange,
  useLoad,
} from '../../kit';
import { radius, useTheme } from '../../kit/look/theme';

interface EmailRemovalProps {
  /** Null closes the window. Each opening passes a new object. */
  target: { email: string } | null;
  onClose: () => void;
  onRemoved: (email: string) => void;
  /** Called if another device has already removed the address. */
  onGone: (error: unknown) => void;
}

/** Shows which groups the user would leave with an address, before it is removed. */
export function EmailRemoval({ target, ...rest }: EmailRemovalProps) {
  // Keeps the window mounted while it closes. Each opening mounts a new one.
  const [shown, setShown] = useState<{ target: { email: string }; visit: number }>();
  // Sets state while rendering, which React allows if a condition ends it: on the next pass both
  // targets are the same object. Objects are compared, not addresses, so opening the same address
  // twice counts as two visits. The key goes from 1 to 2, and the earlier error and count of
  // refusals are dropped.
  if (target && target !== shown?.target) setShown({ target, visit: (shown?.visit ?? 0) + 1 });
  return shown ? (
    <Removal key={shown.visit} open={target !== null} email={shown.target.email} {...rest} />
  ) : null;
}

const loadGroups = async (email: string): Promise<ChatReference[]> =>
  (await ask('GET /me/emails/preview', { query: { email } })).groups;

/**
 * Sends the groups that the user saw, not the current ones. If the answer is lost, the address
 * list tells whether the removal worked: null while the address is still there, true once it is
 * gone.
 */
const removeEmail = (email: string, groups: readonly ChatReference[]) => {
  const isGone = async () =>
    (await ask('GET /me/emails')).emails.some((one) => one.email === email) ? null : true;
  return once(
    'POST /me/emails/remove',
    { body: { email, groups: groups.map(({ id }) => id) } },
    becoming(`address ${email}`, isGone),
  );
};

const isCode = (error: unknown, code: string) => error instanceof ApiError && error.code === code;

interface RemovalProps extends Omit<EmailRemovalProps, 'target'> {
  open: boolean;
  email: string;
}

function Removal({ open, email, onClose, onRemoved, onGone }: RemovalProps) {
  const theme = useTheme();
  /** How often the groups had changed since the user agreed to leave them. */
  const [refusals, setRefusals] = useState(0);
  const [error, setError] = useState<string | null>(null);
  // The count is part of the key, so each refusal starts a new load: the key ends in 0 at first
  // and in 1 after the first refusal.
  const { loaded, reload } = useLoad(`${email} ${refusals}`, () => loadGroups(email), {
    stays: true,
  });
  const [isRemoving, change] = useChange();
  const isBusy = isRemoving || loaded.kind === 'loading';
  // Also handles the window's own request to close, so the window can't be dismissed while groups
  // load or the removal runs.
  const close = () => {
    if (!isBusy) onClose();
  };

  // Calls the latest `onGone` without making it a dependency. The parent passes a new function on
  // each render, which would otherwise run the effect again and report the same failure
  // repeatedly.
  const leave = useEffectEvent(onGone);
  useEffect(() => {
    const isGone = loaded.kind === 'failed' && isCode(loaded.error, 'email_not_found');
    // The address can be gone before the user confirms anything. A closed window reports nothing,
    // even if its load fails later.
    if (open && isGone) leave(loaded.error);
  }, [loaded, open]);

  const remove = (groups: readonly ChatReference[]) => {
    setError(null);
    const work = async () => {
      await removeEmail(email, groups);
      // Not awaited, so the removal counts as done without waiting for the chats.
      void sync(true); // removes the chats that went with it
    };
    void change(work, {
      done: () => onRemoved(email),
      failed: (failure) => {
        // Leaves the window open. The warning shows from the first refusal on, and the button
        // returns once the new groups are there.
        if (isCode(failure, 'groups_changed')) setRefusals((before) => before + 1);
        else if (isCode(failure, 'email_not_found')) onGone(failure);
        else setError(errText(failure));
      },
    });
  };

  return (
    <FullWindow open={open} label={t('emailAccounts.confirmRemove')} onClose={close}>
      <Header back={false} title={t('emailAccounts.confirmRemove')} />
      <SafeScrollView contentContainerStyle={[columns.panel, styles.content]}>
        <Txt w="bold" size={17}>
          {email}
        </Txt>
        <Announced color={theme.warn}>
          {refusals > 0 ? t('emailAccounts.groupsChanged') : null}
        </Announced>
        {loaded.kind === 'loading' && <ActivityIndicator color={theme.accent} />}
        {loaded.kind === 'ready' && <Groups groups={loaded.value} />}
        <Announced color={theme.danger}>
          {loaded.kind === 'failed' ? errText(loaded.error) : error}
        </Announced>
        {loaded.kind === 'ready' && (
          <Button
            kind="danger"
            title={t('emailAccounts.remove')}
            loading={isRemoving}
            onPress={() => remove(loaded.value)}
          />
        )}
        {loaded.kind === 'failed' && (
          <Button kind="secondary" title={t('common.tryAgain')} onPress={reload} />
        )}
        <Button kind="ghost" title={t('common.cancel')} disabled={isBusy} onPress={close} />
      </SafeScrollView>
    </FullWindow>
  );
}

/**
 * An empty list is stated in words, so the user knows that no group is lost.
 */
function Groups({ groups }: { groups: readonly ChatReference[] }) {
  const theme = useTheme();
  if (groups.length === 0) return <Txt dim={2}>{t('emailAccounts.noGroupsLost')}</Txt>;
  return (
    <>
      <Txt dim={2}>{t('emailAccounts.groupsLost')}</Txt>
      {groups.map(({ id, title }) => (
        <ListTitle
          key={id}
          numberOfLines={2}
          style={[styles.group, { backgroundColor: theme.surface, borderColor: theme.line }]}
        >
          {title}
        </ListTitle>
      ))}
    </>
  );
}

const styles = StyleSheet.create({
  content: { gap: 12, padding: 20 },
  group: { padding: 14, borderWidth: 1, borderRadius: radius.m },
});
