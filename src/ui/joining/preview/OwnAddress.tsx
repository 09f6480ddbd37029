/*
 * Shows the account's address and why it doesn't open a community for subscribers, with a button
 * for adding another. The address is read from the store, and the wording follows the denial from
 * the joining state.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { useStore } from '@/lib/store';
import { Button, Txt } from '../../kit';
import { radius, useTheme } from '../../kit/look/theme';
import type { Joining } from './use-joining';

interface OwnAddressProps extends Pick<Joining, 'denial'> {
  isBusy: boolean;
  onAddAnother: () => void;
}

/** Subscribers are recognised by their address. Shows the account's, and offers to add another. */
export function OwnAddress({ denial, isBusy, onAddAnother }: OwnAddressProps) {
  const theme = useTheme();
  // Undefined if the account has no known address. The block with the address is then left out,
  // but the explanation and the button remain.
  const email = useStore(({ me }) => me?.email);
  // True only after a denial that isn't about confirmation. Without a denial it is false, so the
  // text about an unconfirmed address appears from the start.
  const isUnregistered = !!denial && !denial.isUnconfirmed;
  return (
    <View style={[styles.card, { backgroundColor: theme.surface }]}>
      {email ? (
        <View>
          <Txt size={12.5} dim={3}>
            {t('emailAccounts.primary')}
          </Txt>
          <Txt selectable>{email}</Txt>
        </View>
      ) : null}
      <Txt w="bold" accessibilityLiveRegion="polite">
        {t(
          isUnregistered
            ? 'emailAccounts.currentEmailNotRegistered'
            : 'emailAccounts.currentEmailUnconfirmed',
        )}
      </Txt>
      <Txt size={13.5} dim={2}>
        {t('emailAccounts.addHelp')}
      </Txt>
      <Button title={t('emailAccounts.anotherEmail')} disabled={isBusy} onPress={onAddAnother} />
    </View>
  );
}

const styles = StyleSheet.create({ card: { borderRadius: radius.l, padding: 16, gap: 12 } });
