/** Texts for signals, in the current language. */
import { t, tDynamic } from '@/i18n';
import type { SignalRecord, SignalStatus } from '../records';

export const STATUSES = ['open', 'tp1', 'tp2', 'tp3', 'sl', 'closed', 'cancelled'] as const;

export const SIDE_AR: Readonly<Record<SignalRecord['side'], string>> = {
  buy: t('chat.signals.buyId'),
  sell: t('chat.signals.sellId'),
};

export const STATUS_AR: Readonly<Record<SignalStatus, string>> = {
  open: t('chat.signals.openId'),
  tp1: t('signal.reachedTheFirstTargetSignal'),
  tp2: t('signal.reachedTheSecondTargetSignal'),
  tp3: t('signal.reachedTheThirdTargetSignal'),
  sl: t('signal.stopLossHitSignal'),
  closed: t('signal.closedSignal'),
  cancelled: t('chat.scheduled.canceledId'),
};

/** The text for a signal's status. A status that only newer servers know is shown as it is. */
export const statusName = (status: SignalStatus): string =>
  Object.hasOwn(STATUS_AR, status) ? STATUS_AR[status] : tDynamic(status);

/** A price with a decimal point in every language, so that it can be copied into a trade. */
export const priceText = (price: number, digits: number): string => price.toFixed(digits);

export const signalPreview = ({ side, symbol }: Pick<SignalRecord, 'side' | 'symbol'>): string =>
  t('signal.signalForSignal', { arg1: SIDE_AR[side], symbol });
