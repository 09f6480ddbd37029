import { t } from '@/i18n';
import { clock, dayLabel } from '@/i18n/format';
import { localizeDisplayName } from '@/i18n/server';
import type { MessageRecord } from '@/lib/records';

/** When a photo or video was sent, in the viewer's format. */
export const sentAt = ({ created_at: at }: MessageRecord): string =>
  `${dayLabel(at)} · ${clock(at)}`;

/** What screen readers call a photo or a video. */
export function mediaName(video: boolean, m: MessageRecord | null): string {
  const kind = t(video ? 'Bubble.videoBubble' : 'Bubble.photoBubble');
  return m ? [kind, localizeDisplayName(m.sender.name), sentAt(m)].join(' · ') : kind;
}
