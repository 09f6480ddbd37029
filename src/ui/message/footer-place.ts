/** Where a message shows its time: on its last line where possible. This needs no measuring. */
import { contentFlow, direction, t } from '@/i18n';
import { clock } from '@/i18n/format';
import { isLatinText } from '@/i18n/text';
import type { MessageRecord } from '@/lib/records';
import { bigEmoji, hasText, isEdited, type MessageView } from './message-parts';

export type FooterPlace = 'last line' | 'picture' | 'below';

/** In a last line of the other direction, the time would cover its first words. */
function endsWithLayout(text: string): boolean {
  const lastLine = text.lastIndexOf('\n') + 1;
  return (
    contentFlow(text) === direction &&
    (lastLine === 0 || contentFlow(text.slice(lastLine)) === direction)
  );
}

/** `hasMore`: something else follows the text, a link's preview for one. */
export function footerPlace(
  m: MessageRecord,
  view: MessageView | null,
  hasMore: boolean,
): FooterPlace {
  if (hasText(m)) {
    return !hasMore && !bigEmoji(m) && endsWithLayout(m.text) ? 'last line' : 'below';
  }
  if (m.hidden || m.kind === 'deleted') return 'below';
  if (view === 'voice') return 'last line'; // beside the duration
  return view === 'image' || view === 'video' || view === 'gif' ? 'picture' : 'below';
}

export const footerTime = (m: MessageRecord): string =>
  isEdited(m) ? `${t('Bubble.edited')} ${clock(m.created_at)}` : clock(m.created_at);

export const FOOTER_SIZE = 11;
/** Width of the state icon beside the time of the user's own messages. */
const MARK = 18;
const GAP = 6;
/** Greatest average width of a character in the app's fonts, as a share of the font size. */
const LETTER = 0.57;
const BLANK = { latin: 0.3, other: 0.26 };

/** Spaces as wide as the time, to end a text of this size. They wrap if they don't fit. */
export function roomForFooter(m: MessageRecord, mine: boolean, textSize: number): string {
  const width = footerTime(m).length * LETTER * FOOTER_SIZE + (mine ? MARK : 0) + GAP;
  const blank = textSize * (isLatinText(m.text) ? BLANK.latin : BLANK.other);
  return ` ${'\u00a0'.repeat(Math.ceil(width / blank) - 1)}`;
}
