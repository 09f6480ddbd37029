/** How long a chat keeps its files. */
import { t } from '@/i18n';
import { countLabel } from '@/i18n/format';
import type { ChatStorageRecord, FileItemRecord, RetentionRecord } from '@/lib/records';
import { dateNow } from '@/platform/time';

const DAY = 86_400_000;
const USUAL_TTL_DAYS = 90;

export interface RetentionPolicy {
  /** Photos and videos keep their original size for a while, then shrink. */
  storageV2: boolean;
  /** Applies to documents that aren't archived. */
  ttlDays: number;
  /** Applies to all files. Null means no end; undefined means no such rule. */
  retentionDays: number | null | undefined;
}

/** The server sends the rules with files, chat and storage. The first value of each rule counts. */
export function fileRetentionPolicy(
  files?: RetentionRecord | null,
  chat?: RetentionRecord | null,
  storage?: RetentionRecord | null,
): RetentionPolicy {
  const ruling = [files, chat, storage].find((one) => one?.retention_days !== undefined);
  return {
    storageV2: (files?.storage_v2 ?? chat?.storage_v2 ?? storage?.storage_v2) === true,
    ttlDays: files?.ttl_days ?? storage?.ttl_days ?? chat?.ttl_days ?? USUAL_TTL_DAYS,
    retentionDays: ruling?.retention_days,
  };
}

export const policyOf = (
  files: RetentionRecord | undefined,
  answer: ChatStorageRecord | undefined,
): RetentionPolicy => fileRetentionPolicy(files, answer, answer?.storage);

export type RetentionCue =
  | { kind: 'expiry'; days: number }
  | { kind: 'permanent' }
  | { kind: 'original'; days: number };

/** The notice about one file; null for a photo or video that has already been reduced. */
export function fileRetentionCue(
  file: FileItemRecord,
  storageV2: boolean,
  now = dateNow(),
): RetentionCue | null {
  const { expires_at: expiresAt, original_until: until, archived, kind } = file;
  if (expiresAt != null)
    return { kind: 'expiry', days: Math.max(0, Math.ceil((expiresAt - now) / DAY)) };
  const shrinks = storageV2 && (kind === 'image' || kind === 'video');
  if (archived || !shrinks) return { kind: 'permanent' };
  if (until != null && until > now)
    return { kind: 'original', days: Math.ceil((until - now) / DAY) };
  return null;
}

/** The notice as a short text for a tile, and in full. */
export function retentionLabel(
  file: FileItemRecord,
  storageV2: boolean,
): { short: string; long: string } | null {
  const cue = fileRetentionCue(file, storageV2);
  if (!cue) return null;
  if (cue.kind === 'permanent') {
    const text = t('chat.files.permanentId');
    return { short: text, long: text };
  }
  if (cue.kind === 'expiry' && cue.days === 0)
    return { short: t('date.today'), long: t('chat.files.deletesTodayId') };
  const duration = countLabel(cue.days, 'day');
  return {
    short: duration,
    long: t(cue.kind === 'expiry' ? 'date.timeRemaining' : 'chat.files.originalTimeRemaining', {
      duration,
    }),
  };
}

/** The chat's rules in sentences. */
export function retentionTexts({ storageV2, ttlDays, retentionDays }: RetentionPolicy): string[] {
  const all =
    retentionDays === undefined
      ? t('chat.files.documentRetention', { ttl_days: ttlDays })
      : retentionDays === null
        ? t('chat.files.groupMediaForever')
        : t('chat.files.groupMediaRetention', { duration: countLabel(retentionDays, 'day') });
  const pictures = storageV2
    ? t('chat.files.originalMediaRetention')
    : retentionDays === undefined && t('chat.files.mediaRetention');
  return pictures ? [all, pictures] : [all];
}
