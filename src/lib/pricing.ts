import { useFocusEffect } from 'expo-router/react-navigation';
import { useCallback, useState } from 'react';
import { formatNumber, t } from '@/i18n';
import { steadyNow } from '@/platform/time';
import { ask } from './ask';
import type { PricingRecord } from './records';
import { dollars } from './records/money';

/** The platform's prices and limits, used until the server has sent its own. */
export const DEFAULT_PRICING: PricingRecord = {
  storage_free_gb: 10,
  chat_video_max_gb: 3,
  storage_gb_month_usd: dollars(0.1),
  viewers_free: 100,
  viewer_usd: dollars(0.1),
  overdraft_usd: dollars(1),
  file_ttl_days: 90,
};

const FRESH_MS = 30_000;

let cached: { at: number; pricing: PricingRecord } | undefined;

export async function getPricing(): Promise<PricingRecord> {
  if (cached && steadyNow() - cached.at < FRESH_MS) return cached.pricing;
  const answer = await ask('GET /pricing');
  const told = Object.entries(answer.pricing ?? {}).filter(([, value]) => value !== null);
  const pricing = { ...DEFAULT_PRICING, ...Object.fromEntries(told) };
  cached = { at: steadyNow(), pricing };
  return pricing;
}

/** The latest known prices, for decisions that can't wait for the server. */
export const knownPricing = (): PricingRecord => cached?.pricing ?? DEFAULT_PRICING;

export const clearPricing = (): void => {
  cached = undefined;
};

/** The price list for a screen, fetched whenever the screen gains focus. */
export function usePricing(): PricingRecord & { loaded: boolean } {
  const [held, setHeld] = useState(() => cached?.pricing);
  useFocusEffect(
    useCallback(() => {
      let focused = true;
      getPricing().then(
        (pricing) => {
          if (focused) setHeld(pricing);
        },
        () => undefined, // the screen keeps what it shows
      );
      return () => {
        focused = false;
      };
    }, []),
  );
  return { ...(held ?? DEFAULT_PRICING), loaded: held !== undefined };
}

export const gbLabel = (gb: number): string =>
  gb >= 1
    ? t('course.gbCourse', {
        arg1: formatNumber(gb, { maximumFractionDigits: 1, useGrouping: false }),
      })
    : t('course.mbCourse', { arg1: Math.round(gb * 1024) });

export const courseStorageOffer = (gb: number): string | null =>
  gb > 1 ? t('media.temporaryOffer', { storage: gbLabel(gb) }) : null;
