/*
 * Holds the wording that the server produces itself: fixed notices, labels for media, texts about
 * calls and rooms, and the one-line preview of a message. previewText takes fixed words from the
 * two tables and otherwise uses the message's own text, file name or title.
 */
import type { MessageKind } from '../src/lib/records';

/** Texts that the server writes. The app recognises the exact words and translates them. */
export const TEXTS = {
  supportAccepted: 'قُبل طلب المحادثة الخاصة',
  supportClosed: 'أُغلقت المحادثة الخاصة',
  supportReopened: 'أُعيد فتح المحادثة الخاصة',
  joined: 'انضم إلى المجموعة',
  left: 'غادر المجموعة',
  added: 'أُضيف إلى المجموعة',
  roomStarted: 'بدأ غرفة صوتية. انضم للاستماع وارفع يدك إذا أردت التحدث',
  missedCall: 'مكالمة صوتية فائتة',
  hidden: '🔒 رسالة مخفية',
  deletedAccount: 'حساب محذوف',
} as const;

const MEDIA: Partial<Record<MessageKind, string>> = {
  image: '📷 صورة',
  video: '🎬 فيديو',
  voice: '🎤 رسالة صوتية',
  sticker: '🏷️ ملصق',
  poll: '📊 تصويت',
};

export const updatesTitle = (title: string) => `تحديثات ${title}`;

/**
 * Minutes don't roll over into hours: 3725 seconds give 62:05.
 */
export function callText(seconds: number): string {
  return `مكالمة صوتية · ${Math.floor(seconds / 60)}:${String(Math.floor(seconds % 60)).padStart(2, '0')}`;
}

/**
 * Arabic changes the noun with the number: 1 and 2 have forms without a digit, 3 to 10 take the
 * plural, 0 and 11 upwards the singular. So 5 gives "5 دقائق" and 11 gives "11 دقيقة".
 */
export function roomEndedText(minutes: number): string {
  const length =
    minutes === 1
      ? 'دقيقة'
      : minutes === 2
        ? 'دقيقتين'
        : `${minutes} ${minutes >= 3 && minutes <= 10 ? 'دقائق' : 'دقيقة'}`;
  return `أنهى الغرفة الصوتية بعد ${length}`;
}

/** The line that the chat list shows for a message. */
export function previewText(message: {
  kind: MessageKind;
  text: string;
  hidden?: boolean;
  media?: { name?: string; title?: string } | null;
  signal?: { side: 'buy' | 'sell'; symbol: string };
}): string {
  // Tested before the kind, so a hidden file or lesson doesn't give away its name or title.
  if (message.hidden) return TEXTS.hidden;
  switch (message.kind) {
    case 'deleted':
      return '';
    case 'file':
      return `📎 ${message.media?.name ?? 'ملف'}`;
    case 'lesson':
      return `🎓 ${message.text || message.media?.title || 'درس'}`;
    case 'gif':
      return 'GIF';
    case 'signal':
      return message.signal
        ? `📈 توصية ${message.signal.side === 'buy' ? 'شراء' : 'بيع'} ${message.signal.symbol}`
        : '📈 توصية';
    default:
      return MEDIA[message.kind] ?? message.text;
  }
}
