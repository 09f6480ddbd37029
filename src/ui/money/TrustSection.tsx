/*
 * Lists the conditions as checkboxes that can be read but not changed. Whether each is met comes
 * from `checks` in the record, and nothing is calculated from the numbers here. They only fill the
 * texts, and a condition whose numbers are missing is left out.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import type { TrustRecord } from '@/lib/records';
import { Icon, Section, Txt } from '../kit';
import { useTheme } from '../kit/look/theme';

/** The conditions for a trusted account, and which are met. */
export function TrustSection({ trust }: { trust: TrustRecord }) {
  const theme = useTheme();
  const { checks, need_days, need_payers, payers } = trust;
  // Pairs of a result and a text, where `false` as the text removes the row. Numbers are compared
  // with null so that zero counts: with `need_payers` 10 and `payers` 0 the row is shown, with
  // `payers` null it isn't. `as const` keeps each pair a tuple for the destructuring below.
  const conditions = [
    [checks.kyc, t('earnings.verifyYourIdentityAndPayoutMethodEarnings')],
    [
      checks.age,
      need_days != null && t('earnings.requiredDaysSinceTheFirstPaymentEarnings', { need_days }),
    ],
    [
      checks.payers,
      need_payers != null &&
        payers != null &&
        t('earnings.requiredSubscribersUsingDifferentCardsYouHaveEarnings', {
          need_payers,
          payers,
        }),
    ],
    [checks.disputes, t('earnings.lessThan1OfYourPaymentsAreEarnings')],
  ] as const;
  // A check that is undefined counts as not met. Each row is one element for screen readers, with
  // its state in `aria-checked`, since the icon alone wouldn't tell them. The text is also the
  // key, so no two conditions may have the same.
  return (
    <Section
      title={t(
        trust.trusted
          ? 'earnings.yourAccountIsTrustedEarnings'
          : 'earnings.trustedAccountRequirementsEarnings',
      )}
    >
      {conditions.map(
        ([isMet = false, text]) =>
          text !== false && (
            <View
              key={text}
              accessible
              tabIndex={-1}
              role="checkbox"
              aria-checked={isMet}
              aria-disabled
              aria-label={text}
              style={[styles.row, { backgroundColor: theme.surface }]}
            >
              <Icon name={isMet ? 'check' : 'clock'} color={isMet ? theme.check : theme.ink3} />
              <Txt style={styles.words}>{text}</Txt>
            </View>
          ),
      )}
    </Section>
  );
}

/**
 * `minWidth: 0` lets the words shrink below their natural width on the web, so a long condition
 * wraps beside the icon.
 */
const styles = StyleSheet.create({
  row: {
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingHorizontal: 16,
    paddingVertical: 8,
  },
  words: { flex: 1, minWidth: 0 },
});
