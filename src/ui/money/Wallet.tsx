/*
 * Shows the wallet's balance, the prices and the latest transactions. The frame doesn't wait for
 * the request: the balance is an ellipsis until the answer is there, and the prices come from a
 * hook of their own, so they stay visible while the wallet loads or after it has failed. The
 * transactions need an answer with at least one line.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { ask } from '@/lib/ask';
import { formatUsd } from '@/lib/currency';
import { errText } from '@/lib/error-texts';
import { gbLabel, usePricing } from '@/lib/pricing';
import {
  Header,
  SafeScrollView,
  Screen,
  Section,
  SettingsLoadState,
  Txt,
  useFailureNotice,
  useLoad,
} from '../kit';
import { radius, useTheme } from '../kit/look/theme';
import { BalanceCard } from './BalanceCard';
import { WalletLine } from './WalletLine';

/**
 * Limits the rows drawn at once. The first ones are taken in the order of the answer: of 55 lines,
 * the last 15 aren't shown.
 */
const MOST_LINES = 40;

/** The user's wallet, which pays for the platform's services. */
export function Wallet() {
  const { loaded, reload } = useLoad('wallet', () => ask('GET /wallet'));
  useFailureNotice(loaded);
  // Undefined both while loading and after a failure, so the two look alike in the card. Only a
  // failure adds the error with its retry below.
  const answer = loaded.kind === 'ready' ? loaded.value : undefined;
  return (
    <Screen>
      <Header title={t('settings.walletSettings')} />
      <SafeScrollView tabIndex={0}>
        <BalanceCard
          label={t('wallet.yourBalanceWallet')}
          amount={answer ? formatUsd(answer.wallet.balance) : '…'}
        >
          {t('wallet.oneBalanceForPermanentStorageYourCourseWallet')}
        </BalanceCard>
        <Prices />
        {loaded.kind === 'failed' && (
          <SettingsLoadState error={errText(loaded.error)} retry={reload} />
        )}
        {answer && answer.ledger.length > 0 && (
          <Section title={t('earnings.recentTransactionsEarnings')}>
            {answer.ledger.slice(0, MOST_LINES).map((line, index) => (
              <WalletLine key={index} line={line} />
            ))}
          </Section>
        )}
      </SafeScrollView>
    </Screen>
  );
}

function Prices() {
  const theme = useTheme();
  // Independent of the wallet's request, so a retry there doesn't load the prices again. The
  // amounts are formatted before they go into the texts, while the number of free students is
  // passed as it is.
  const prices = usePricing();
  return (
    <View style={[styles.prices, { backgroundColor: theme.surface }]}>
      <Txt w="bold" accessibilityRole="header">
        {t('settings.pricingSettings')}
      </Txt>
      <Txt size={13.5} dim={2}>
        {t('wallet.permanentStorageTheFirstPerCommunityIsWallet', {
          arg1: gbLabel(prices.storage_free_gb),
          arg2: formatUsd(prices.storage_gb_month_usd),
        })}
      </Txt>
      <Txt size={13.5} dim={2}>
        {t('wallet.courseTheFirstStudentsEachMonthAreWallet', {
          viewers_free: prices.viewers_free,
          arg2: formatUsd(prices.viewer_usd),
        })}
      </Txt>
    </View>
  );
}

const styles = StyleSheet.create({
  prices: { margin: 16, marginBottom: 0, padding: 16, gap: 6, borderRadius: radius.l },
});
