/*
 * Translates between the server's price list, which holds numbers, and the pricing form, which
 * holds texts. formOf lays the typed texts over the loaded prices for display; pricingOf goes the
 * other way and lays the parsed texts over a price list for saving. Both take the typed changes as
 * a sparse object, so an untouched price never goes through a text on its way back. isUnclear has
 * to be asked before saving, as pricingOf doesn't stop at an unreadable number.
 */
import type { TextKey } from '@/i18n';
import { numberToType, plainNumber } from '@/i18n/typed-number';
import type { Dollars } from '@/lib/currency';
import type {
  PlatformPricingAnswer,
  PlatformPricingRecord,
  PricedMethodRecord,
  SavedPricing,
} from '@/lib/records';

interface NumberField {
  /**
   * The two excluded keys have no number field: payout methods are edited separately, and
   * file_ttl_days can't be edited here but still goes back with the saved list.
   */
  key: Exclude<keyof PlatformPricingRecord, 'payout_methods' | 'file_ttl_days'>;
  label: TextKey;
  hint?: TextKey;
  /** A heading above the field, where a new subject begins. */
  heading?: TextKey;
}

/**
 * The order here is the order on the screen. A heading also covers the fields after it, up to the
 * next heading, so moving an entry can change its subject.
 */
export const NUMBERS: readonly NumberField[] = [
  {
    key: 'storage_free_gb',
    label: 'admin.freeStoragePerCommunityGbPricing',
    hint: 'media.storageScope',
  },
  { key: 'chat_video_max_gb', label: 'media.videoMaxSetting' },
  {
    key: 'storage_gb_month_usd',
    label: 'admin.monthlyPricePerGbPricing',
    hint: 'admin.chargedDailyForStorageAboveTheFreePricing',
  },
  {
    key: 'viewers_free',
    label: 'admin.numberOfCourseStudentsIncludedForFreePricing',
    hint: 'admin.perCommunityPricing',
  },
  {
    key: 'viewer_usd',
    label: 'admin.monthlyPricePerAdditionalStudentPricing',
    hint: 'admin.aboveTheFreeStudentLimitPricing',
  },
  {
    key: 'overdraft_usd',
    label: 'admin.overdraftLimitBeforeAccessIsSuspendedPricing',
    hint: 'admin.newStudentsCantWatchOnceThisLimitPricing',
  },
  {
    key: 'platform_fee_percent',
    label: 'admin.kelvorsSubscriptionFeePricing',
    hint: 'admin.appliesToNewPaymentsAndIsVisiblePricing',
    heading: 'admin.paidCommunitiesAndWithdrawalsPricing',
  },
  {
    key: 'payout_hold_new_days',
    label: 'admin.paymentHoldForNewCommunityOwnersDaysPricing',
    hint: 'admin.paymentsBecomeAvailableForWithdrawalAfterThisPricing',
  },
  {
    key: 'payout_hold_trusted_days',
    label: 'admin.paymentHoldForTrustedCommunityOwnersDaysPricing',
    hint: 'admin.annualPaymentsAreReleasedInFullPricing',
  },
  { key: 'payout_min_usd', label: 'admin.minimumWithdrawalAmountPricing' },
  { key: 'trusted_min_days', label: 'admin.daysAfterTheFirstPaymentToQualifyPricing' },
  {
    key: 'trusted_min_payers',
    label: 'admin.subscribersUsingDistinctCardsRequiredToQualifyPricing',
  },
  {
    key: 'dispute_fee_usd',
    label: 'admin.paymentDisputeFeeChargedToTheCommunityPricing',
    hint: 'admin.deductedFromTheOwnersBalanceWheneverAPricing',
  },
  {
    key: 'ads_cpm_usd',
    label: 'admin.costPer1000AdViewsPricing',
    hint: 'admin.chargedToTheAdvertisersWalletPricing',
    heading: 'admin.channelAdsPricing',
  },
  {
    key: 'ads_owner_share_percent',
    label: 'admin.channelOwnersShareOfAdRevenuePricing',
    hint: 'admin.creditedToTheOwnersWalletWithEachPricing',
  },
];

type NumberKey = NumberField['key'];
type Method = Pick<PricedMethodRecord, 'key' | 'name' | 'enabled'> &
  Record<'fixed' | 'percent', string>;

/** The texts of all fields. */
export interface PricingForm {
  numbers: Record<NumberKey, string>;
  methods: readonly Method[];
}

/** Only the typed texts. Other fields follow the price list, which other staff may change. */
export interface TypedPricing {
  /**
   * A missing key means untouched; an empty text means that the field was cleared, and counts as
   * typed.
   */
  numbers: Partial<PricingForm['numbers']>;
  methods: Readonly<Partial<Record<string, Partial<Method>>>>;
}

/**
 * A null or missing price gives an empty field, while 0 is a number and is shown.
 */
const shown = (value: number | null | undefined): string =>
  typeof value === 'number' ? numberToType(value) : '';

/**
 * With ?? a cleared field stays empty, where || would bring the loaded price back at once. Methods
 * follow the loaded list, so texts typed for a method that is no longer in it have no effect.
 */
export const formOf = (
  pricing: PlatformPricingAnswer['pricing'],
  typedIn: TypedPricing | null,
): PricingForm => ({
  numbers: Object.fromEntries(
    NUMBERS.map(({ key }) => [key, typedIn?.numbers[key] ?? shown(pricing[key])]),
  ) as PricingForm['numbers'],
  methods: (pricing.payout_methods ?? []).map((method) => ({
    key: method.key,
    name: method.name,
    enabled: method.enabled,
    fixed: shown(method.fee_fixed_usd),
    percent: shown(method.fee_percent),
    ...typedIn?.methods[method.key],
  })),
});

/**
 * An empty text counts as 0. An invalid one becomes NaN and is sent as null, which the server
 * refuses with a reason.
 */
const typed = (text: string): number => Number(plainNumber(text, 'exact') ?? NaN);
/** An invalid fee counts as 0. */
const fee = (text: string): number => typed(text) || 0;

/** Whether a number can be read in two ways. */
export const isUnclear = ({ numbers, methods }: PricingForm): boolean =>
  [...Object.values(numbers), ...methods.flatMap(({ fixed, percent }) => [fixed, percent])].some(
    (text) => plainNumber(text, 'exact') === null,
  );

/** The whole price list with the typed changes. Untouched prices stay as they came, null too. */
export function pricingOf(
  typedIn: TypedPricing | null,
  pricing: PlatformPricingAnswer['pricing'],
): SavedPricing {
  // Holds the typed fields only. If viewer_usd is null, leaving it alone sends null, while typing
  // "5" and clearing it again sends 0.
  const numbers = Object.entries(typedIn?.numbers ?? {});
  return {
    ...pricing,
    ...Object.fromEntries(numbers.map(([key, text]) => [key, typed(text)])),
    payout_methods: (pricing.payout_methods ?? []).map((method) => {
      // Takes the two texts out, so that they aren't sent as fields of their own. What remains,
      // such as name and enabled, has the same names in the record and can be spread over it.
      const { fixed, percent, ...rest } = typedIn?.methods[method.key] ?? {};
      // The fees are compared with undefined and not tested for truth, because a cleared fee is an
      // empty text and must become 0. For an untouched fee, spreading false adds nothing and the
      // loaded one stays.
      return {
        ...method,
        ...rest,
        ...(fixed !== undefined && { fee_fixed_usd: fee(fixed) as Dollars }),
        ...(percent !== undefined && { fee_percent: fee(percent) }),
      };
    }),
  };
}
