/*
 * Draws a chat's storage use against its free allowance, with the price, the monthly estimate, the
 * wallet balance and the retention rules. StorageCard takes its data through props and loads
 * nothing itself; the rules come from retentionTexts through RetentionLines, which can also stand
 * alone. AwaitedRules renders these same components with typical values, unseen and inert, so the
 * placeholder gets its height from the real layout instead of a fixed number.
 */
import { StyleSheet, View } from 'react-native';
import { formatNumber, t } from '@/i18n';
import { formatUsd } from '@/lib/currency';
import { router } from '@/lib/navigation';
import { courseStorageOffer, gbLabel } from '@/lib/pricing';
import type { ChatStorageRecord } from '@/lib/records';
import { dollars } from '@/lib/records/money';
import { plainScreen } from '@/lib/screens';
import { Button, Icon, Txt } from '../kit';
import { radius, useTheme } from '../kit/look/theme';
import { type RetentionPolicy, retentionTexts } from './retention';

/**
 * 1,073,741,824 bytes. Both used and free are divided by it, so the two figures in the usage line
 * share a unit.
 */
const GB = 1024 ** 3;

/** How much of the free space is used, in whole percent. */
const usedPercent = (used: number, free: number): number =>
  used > 0 ? Math.min(100, Math.round((100 * used) / free)) : 0;

/**
 * Below 1 GB two decimals are kept, so that small amounts stay visible: 50 MB gives 0.05, while
 * 1.5 GB gives 1.5. The unrounded value decides, so 0.999 GB is written with two decimals as 1.00.
 */
function usedText(bytes: number): string {
  const gb = bytes / GB;
  const digits = gb < 1 ? 2 : 1;
  return formatNumber(gb, { minimumFractionDigits: digits, maximumFractionDigits: digits });
}

/**
 * Without null and undefined, so the caller has to check the answer before it can render the card.
 */
type Storage = NonNullable<ChatStorageRecord['storage']>;

interface StorageCardProps {
  storage: Storage;
  /**
   * Without a wallet the balance and the button beside it are left out.
   */
  wallet: ChatStorageRecord['wallet'];
  policy: RetentionPolicy;
}

/** Size and cost of the community's files, for its team. */
export function StorageCard({ storage, wallet, policy }: StorageCardProps) {
  const theme = useTheme();
  const { used, free, price_gb_month_usd: price, monthly_usd: monthly } = storage;
  // Rounded and capped: 12 GB of 10 gives 100, and so does 9.96 GB, so the bar can take the
  // warning colour just before the limit. With nothing used the result is 0 and free is never
  // divided by.
  const percent = usedPercent(used, free);
  const offer = courseStorageOffer(free / GB);
  return (
    <View style={[styles.card, { backgroundColor: theme.surface }]}>
      <View style={styles.title}>
        <Icon name="folder" color={theme.accent} />
        <Txt w="bold" numberOfLines={1} adjustsFontSizeToFit style={styles.words}>
          {t('chat.files.permanentStorageId')}
        </Txt>
      </View>
      {offer !== null && (
        <Txt size={13} dim={2}>
          {offer}
        </Txt>
      )}
      <Txt w="bold">
        {t('chat.files.storageUsage', { used: usedText(used), free: gbLabel(free / GB) })}
      </Txt>
      <View aria-hidden style={[styles.bar, { backgroundColor: theme.surface2 }]}>
        <View
          style={[
            styles.bar,
            { width: `${percent}%`, backgroundColor: percent === 100 ? theme.warn : theme.accent },
          ]}
        />
      </View>
      <Txt size={13} dim={2}>
        {t('chat.files.archiveGbCourseVideosGbUsageBeyondId', { arg3: formatUsd(price) })}
      </Txt>
      {monthly > 0 && (
        <Txt w="bold" size={13} color={theme.warn}>
          {t('chat.files.monthlyEstimate', { amount: formatUsd(monthly) })}
        </Txt>
      )}
      {wallet && (
        <View style={styles.wallet}>
          <Txt size={13} style={styles.words}>
            {t('chat.files.yourBalanceIsUsdId', { arg1: formatUsd(wallet.balance) })}
          </Txt>
          <Button
            small
            kind="secondary"
            title={t('chat.files.addFundsId')}
            onPress={() => router.push(plainScreen('wallet'))}
          />
        </View>
      )}
      <RetentionLines policy={policy} />
    </View>
  );
}

/**
 * The sentence itself is the key, so the texts for one policy must differ from each other.
 */
export const RetentionLines = ({ policy }: { policy: RetentionPolicy }) =>
  retentionTexts(policy).map((text) => (
    <Txt key={text} size={12.5} dim={2}>
      {text}
    </Txt>
  ));

/** Typical values, for the height of the placeholder. */
const USUAL: StorageCardProps = {
  storage: { used: 0, free: 10 * GB, price_gb_month_usd: dollars(0), monthly_usd: dollars(0) },
  wallet: { balance: dollars(0) },
  policy: { storageV2: true, ttlDays: 90, retentionDays: undefined },
};

interface AwaitedRulesProps {
  /**
   * True holds the place of the whole card, false that of the retention lines alone.
   */
  hasCard: boolean;
  /** The part known so far. */
  policy?: RetentionPolicy;
}

/** An invisible placeholder for the card or the lines, so that the content below doesn't move. */
export function AwaitedRules({ hasCard, policy = USUAL.policy }: AwaitedRulesProps) {
  // A policy passed in replaces only the retention part of the usual values, because the number of
  // lines depends on it.
  const theme = useTheme();
  return (
    <View
      aria-hidden
      {...{ inert: true }}
      style={[styles.awaited, hasCard && { backgroundColor: theme.surface }]}
    >
      <View style={styles.unseen}>
        {hasCard ? <StorageCard {...USUAL} policy={policy} /> : <RetentionLines policy={policy} />}
      </View>
    </View>
  );
}

/**
 * The bar style serves both the track and its filled part, so a change of height or rounding
 * affects the two together.
 */
const styles = StyleSheet.create({
  awaited: { borderRadius: radius.l, pointerEvents: 'none' },
  unseen: { gap: 10, opacity: 0 },
  card: { gap: 10, padding: 16, borderRadius: radius.l },
  title: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  words: { flex: 1 },
  bar: { height: 8, borderRadius: 4, overflow: 'hidden' },
  wallet: { flexDirection: 'row', alignItems: 'center', flexWrap: 'wrap', gap: 10 },
});
