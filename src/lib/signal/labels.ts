/** The words for what signals are and what becomes of them, in the language of this run. */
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

/** What has become of a signal. A newer server's state is told in its own word. */
export const statusName = (status: SignalStatus): string =>
  Object.hasOwn(STATUS_AR, status) ? STATUS_AR[status] : tDynamic(status);

/** A price as markets write it in every country, and as it can be copied into a trade. */
export const priceText = (price: number, digits: number): string => price.toFixed(digits);

export const signalPreview = ({ side, symbol }: Pick<SignalRecord, 'side' | 'symbol'>): string =>
  t('signal.signalForSignal', { arg1: SIDE_AR[side], symbol });
