import { formatNumber, t } from '@/i18n';

/** The qualities of a lesson's video. `k` is the height. */
export const QUALITIES = [
  { k: '1080', label: t('course.1080pVeryHighCourse'), kbps: 4628 },
  { k: '720', label: t('course.720pHighCourse'), kbps: 2628 },
  { k: '480', label: t('course.480pMediumCourse'), kbps: 1296 },
  { k: '360', label: t('course.360pSlowConnectionCourse'), kbps: 764 },
];

const MB = 1024 ** 2;
const GB = 1024 ** 3;

/** The space that a video of this length takes in all of these qualities together. */
export function estimateBytes(keys: readonly string[], seconds: number): number {
  const kbps = QUALITIES.filter(({ k }) => keys.includes(k)).reduce(
    (sum, one) => sum + one.kbps,
    0,
  );
  return Math.round((kbps * 1000 * seconds) / 8);
}

/** Shows at least 1 MB, also for an unknown size. */
export const gbText = (bytes: number): string =>
  bytes >= GB
    ? t('course.gbCourse', {
        arg1: formatNumber(bytes / GB, { minimumFractionDigits: 2, maximumFractionDigits: 2 }),
      })
    : t('course.mbCourse', { arg1: Math.round(bytes / MB) || 1 });

/** Encoders round heights, and the picker's may be slightly off. */
const TOLERANCE = 8;

export const isOffered = (key: string, shortestSide: number): boolean =>
  Number(key) <= shortestSide + TOLERANCE;

/** The chosen qualities that a video of this size allows, or the smallest one. */
export function fittingQualities(chosen: readonly string[], shortestSide: number): string[] {
  const fitting = chosen.filter((key) => isOffered(key, shortestSide));
  return fitting.length > 0 ? fitting : ['360'];
}

/** Keeps at least one quality chosen. */
export function toggledQuality(chosen: readonly string[], key: string): string[] {
  if (!chosen.includes(key)) return [...chosen, key];
  return chosen.length > 1 ? chosen.filter((one) => one !== key) : [...chosen];
}
