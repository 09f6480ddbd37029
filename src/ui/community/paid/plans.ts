import type { TextKey } from '@/i18n';
import { type Dollars, readUsd, usdToType } from '@/lib/currency';
import type { PaidSettingsRecord, PlanKind } from '@/lib/records';

export const PLAN_KINDS = ['month', 'year', 'once'] as const;

export const PLAN_TEXTS: Record<PlanKind, Record<'title' | 'sub' | 'short', TextKey>> = {
  month: {
    title: 'chat.paid.monthlySubscriptionId',
    sub: 'chat.paid.renewsMonthlyId',
    short: 'admin.monthlyMoney',
  },
  year: {
    title: 'chat.paid.annualSubscriptionId',
    sub: 'chat.paid.renewsAnnuallyId',
    short: 'admin.annualMoney',
  },
  once: {
    title: 'chat.paid.oneTimePaymentId',
    sub: 'chat.paid.permanentAccessWithNoRenewalId',
    short: 'admin.oneTimeMoney',
  },
};

/** A plan in the form: whether it is offered, and its price as typed. */
export interface PlanEntry {
  isOn: boolean;
  price: string;
}

export type Plans = Record<PlanKind, PlanEntry>;

const each = <Value>(entry: (kind: PlanKind) => Value): Record<PlanKind, Value> => ({
  month: entry('month'),
  year: entry('year'),
  once: entry('once'),
});

/** The server's plans as a form. Without any so far, the monthly plan is on. */
export const plansOf = (plan: PaidSettingsRecord['plan']): Plans =>
  each((kind) => {
    const amount = plan?.plans.find((one) => one.kind === kind)?.amount;
    return {
      isOn: plan ? amount !== undefined : kind === 'month',
      price: amount === undefined ? '' : usdToType(amount),
    };
  });

/** How much cheaper a year is than 12 months, in whole percent; 0 if it isn't. */
export function annualSaving({ month, year }: Plans): number {
  const [monthly, yearly] = [readUsd(month.price), readUsd(year.price)];
  const isLess = month.isOn && year.isOn && yearly > 0 && 12 * monthly > yearly;
  return isLess ? Math.round((1 - yearly / (12 * monthly)) * 100) : 0;
}

/** Returns a plan that is on but has no price. */
export const planWithoutPrice = (plans: Plans): PlanKind | undefined =>
  PLAN_KINDS.find((kind) => plans[kind].isOn && !(readUsd(plans[kind].price) > 0));

/** The prices to send, in dollars. Null for plans that are off. */
export const pricesOf = (plans: Plans): Record<PlanKind, Dollars | null> =>
  each((kind) => (plans[kind].isOn ? readUsd(plans[kind].price) : null));

export const isPlanKind = (plan: string): plan is PlanKind =>
  PLAN_KINDS.some((kind) => kind === plan);
