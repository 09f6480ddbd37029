/*
 * Shows the primary address and the additional ones, and lets the user add or remove the latter.
 * Pressing remove only sets the target of the confirmation window, which does the work and reports
 * back. A removal is first applied to the loaded list and then confirmed by a reload, while an
 * address that was already gone is left to the reload alone.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { ask } from '@/lib/ask';
import { errText } from '@/lib/error-texts';
import { router } from '@/lib/navigation';
import type { EmailAccountRecord } from '@/lib/records';
import { plainScreen } from '@/lib/screens';
import { toast } from '@/lib/toast';
import {
  Announced,
  Button,
  Header,
  Hint,
  SafeScrollView,
  Screen,
  ScreenAwaited,
  Section,
  Txt,
  useLoad,
} from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { ActionRow } from '../account/ActionRow';
import { EmailRemoval } from './EmailRemoval';

const loadEmails = () => ask('GET /me/emails');

/** The address that the user signs in with, and the ones that open communities. */
export function Emails() {
  const theme = useTheme();
  const { loaded, reload, show } = useLoad('emails', loadEmails);
  // An object instead of the bare address, because the window tells one opening from the next by
  // the object. Null closes it.
  const [removed, setRemoved] = useState<{ email: string } | null>(null);
  const close = () => setRemoved(null);
  // The addresses of an earlier load stay visible below the error and can still be used. Without
  // any loaded value, the awaited screen takes over instead.
  const isStale = loaded.kind === 'ready' && loaded.failure !== undefined;
  return (
    <Screen>
      <Header title={t('emailAccounts.title')} />
      <SafeScrollView>
        {isStale && (
          <View style={styles.failure}>
            <Announced color={theme.danger}>{errText(loaded.failure)}</Announced>
            <Button small kind="secondary" title={t('common.tryAgain')} onPress={reload} />
          </View>
        )}
        {loaded.kind === 'ready' ? (
          <Addresses {...loaded.value} onRemove={(email) => setRemoved({ email })} />
        ) : (
          <ScreenAwaited loaded={loaded} retry={reload} />
        )}
      </SafeScrollView>
      <EmailRemoval
        target={removed}
        onClose={close}
        onRemoved={(email) => {
          // Takes the address out at once, so it doesn't linger in the list until the reload below
          // has finished.
          show((old) => ({ ...old, emails: old.emails.filter((one) => one.email !== email) }));
          close();
          toast(t('emailAccounts.removed'));
          reload();
        }}
        onGone={(error) => {
          close();
          toast(errText(error), 'err');
          reload();
        }}
      />
    </Screen>
  );
}

interface AddressesProps extends EmailAccountRecord {
  onRemove: (email: string) => void;
}

function Addresses({ primary, emails, max, needs_profile, onRemove }: AddressesProps) {
  // Counts the additional addresses only; the primary one takes no place. With a `max` of 5, four
  // addresses still allow another, and the fifth disables the button. If a profile is needed as
  // well, the hint names that reason, not the limit.
  const isFull = emails.length >= max;
  return (
    <>
      {primary ? (
        <Section title={t('emailAccounts.primary')}>
          <Address>{primary}</Address>
        </Section>
      ) : null}
      <Section title={t('emailAccounts.additionalCount', { count: emails.length, max })}>
        {emails.length === 0 ? (
          <Txt dim={2} style={styles.address}>
            {t('emailAccounts.noAdditional')}
          </Txt>
        ) : (
          emails.map(({ email }) => (
            <ActionRow key={email} title={email} isSelectable>
              <Button
                small
                kind="secondary"
                title={t('emailAccounts.remove')}
                about={email}
                onPress={() => onRemove(email)}
              />
            </ActionRow>
          ))
        )}
      </Section>
      <Button
        icon="plus"
        title={t('emailAccounts.add')}
        disabled={isFull || needs_profile}
        onPress={() => router.push(plainScreen('settings/email-add'))}
        style={styles.add}
      />
      {(needs_profile || isFull) && (
        <Hint>
          {t(needs_profile ? 'emailAccounts.profile_first' : 'emailAccounts.too_many_emails')}
        </Hint>
      )}
    </>
  );
}

/**
 * For the primary address, which has no button for removal. Its text can be selected for copying.
 */
const Address = ({ children }: { children: string }) => (
  <Txt selectable size={16} style={styles.address}>
    {children}
  </Txt>
);

const styles = StyleSheet.create({
  failure: { gap: 8, padding: 16 },
  address: { paddingHorizontal: 16, paddingVertical: 16 },
  add: { marginHorizontal: 16, marginTop: 18 },
});
