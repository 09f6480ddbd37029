/**
 * The server writes some texts itself, always in Arabic. Known ones are translated; they are
 * compared character for character. All others are shown as sent.
 */
import type { ChatRecord, ReportReason, SenderRecord } from '@/lib/records';
import { unprefixedGroupTitle } from './community';
import { countLabel } from './format';
import { t, type TextKey } from './index';
import { toLatinDigits } from './text';

export * from './verification';

const SUPPORT_STATUS = new Map<string, TextKey>([
  ['قُبل طلب المحادثة الخاصة', 'private.supportAccepted'],
  ['قبل طلب المحادثة الخاصة', 'private.supportAccepted'],
  ['أُغلقت المحادثة الخاصة', 'private.supportClosed'],
  ['أغلقت المحادثة الخاصة', 'private.supportClosed'],
  ['أُعيد فتح المحادثة الخاصة', 'private.supportReopened'],
  ['أعيد فتح المحادثة الخاصة', 'private.supportReopened'],
]);

const SYSTEM_MESSAGES = new Map<string, TextKey>([
  ...SUPPORT_STATUS,
  ['انضم إلى المجموعة', 'server.joinedGroup'],
  ['انضم للمجموعة', 'server.joinedGroup'],
  ['انضم للجروب', 'server.joinedGroup'],
  ['دخل المجموعة', 'server.joinedGroup'],
  ['دخل الجروب', 'server.joinedGroup'],
  ['غادر المجموعة', 'server.leftGroup'],
  ['غادر الجروب', 'server.leftGroup'],
  ['طلع من المجموعة', 'server.leftGroup'],
  ['طلع من الجروب', 'server.leftGroup'],
  ['ترك المجموعة', 'server.leftGroup'],
  ['أُضيف إلى المجموعة', 'server.addedToGroup'],
  ['أضيف إلى المجموعة', 'server.addedToGroup'],
  ['انضاف للمجموعة', 'server.addedToGroup'],
  ['انضاف للجروب', 'server.addedToGroup'],
  ['بدأ غرفة صوتية. انضم للاستماع وارفع يدك إذا أردت التحدث', 'server.voiceRoomStarted'],
  ['فتح غرفة صوتية. انضم واسمع وارفع إيدك إذا بدك تحكي', 'server.voiceRoomStarted'],
  ['مكالمة صوتية فائتة', 'server.missedCall'],
  ['مكالمة فائتة', 'server.missedCall'],
]);

const VOICE_CALL = /^مكالمة صوتية · (\d+:\d{2})$/;
const VOICE_ROOM_ENDED =
  /^(?:أنهى الغرفة الصوتية|أنهى الغرفة|سكّر الغرفة) بعد (?:(دقيقة|دقيقة واحدة)|(دقيقتين|دقيقتان)|(\d+) (?:دقيقة|دقائق))$/;

/** The server's previews in the chat list for messages without text. */
const MEDIA_PREVIEWS = new Map<string, [wording: string, key: TextKey]>([
  ['image', ['📷 صورة', 'server.photo']],
  ['video', ['🎬 فيديو', 'server.video']],
  ['voice', ['🎤 رسالة صوتية', 'server.voiceMessage']],
  ['sticker', ['🏷️ ملصق', 'server.sticker']],
  ['file', ['📎 ملف', 'server.file']],
  ['lesson', ['🎓 درس', 'server.lesson']],
  ['poll', ['📊 تصويت', 'server.poll']],
  ['signal', ['📈 توصية', 'server.signal']],
]);

const PREVIEWS = new Map<string, TextKey>([
  ...MEDIA_PREVIEWS.values(),
  ['🔒 رسالة مخفية', 'server.hiddenMessage'],
  ['📸 صورة', 'server.photo'],
  ['🎙️ تسجيل صوتي', 'server.voiceMessage'],
  ['🎤 تسجيل صوتي', 'server.voiceMessage'],
  ['📎 مستند', 'server.file'],
]);

const SIGNAL_PREVIEW = /^📈 توصية (شراء|بيع) ([A-Z0-9][A-Z0-9./:_-]{0,19})$/u;

const DELETED_ACCOUNT = 'حساب محذوف';
/** Stands before a group's title in the title of its updates channel. */
const UPDATES_OF = 'تحديثات ';

export const isSupportSystemText = (text: string): boolean => SUPPORT_STATUS.has(text);

export function localizeSystem(text: string): string {
  const key = SYSTEM_MESSAGES.get(text);
  if (key) return t(key);
  const folded = toLatinDigits(text);
  const call = VOICE_CALL.exec(folded);
  if (call?.[1]) return t('server.voiceCall', { duration: call[1] });
  const ended = VOICE_ROOM_ENDED.exec(folded);
  if (!ended) return text;
  const [, one, two, many] = ended;
  const minutes = one ? 1 : two ? 2 : Number(many);
  return t('server.voiceRoomEnded', { duration: countLabel(minutes, 'minute') });
}

/** The whole line of a system message. The status of a support chat names no sender. */
export function systemMessageText(text: string, sender?: string | null): string {
  const said = localizeSystem(text);
  return sender && !isSupportSystemText(text) ? `${localizeDisplayName(sender)} ${said}` : said;
}

export function localizePreview(text: string): string {
  const key = PREVIEWS.get(text);
  if (key) return t(key);
  const [, side, symbol] = SIGNAL_PREVIEW.exec(text) ?? [];
  if (!symbol) return localizeSystem(text);
  return t(side === 'شراء' ? 'server.buySignal' : 'server.sellSignal', { symbol });
}

/** The server's preview of a media message, for use before the server has sent one. */
export const storedMediaPreview = (kind: string): string | undefined =>
  MEDIA_PREVIEWS.get(kind)?.[0];

export const localizeDisplayName = (name: string): string =>
  name === DELETED_ACCOUNT ? t('server.deletedAccount') : name;

/** The name to show for a person, who may be anonymous in this chat. */
export function personName({
  id,
  name,
  anon,
  alias,
}: Pick<SenderRecord, 'id' | 'name' | 'anon' | 'alias'>): string {
  const isSafe = !anon || id.startsWith('anon_');
  return localizeDisplayName((anon && alias) || (isSafe ? name : t('chat.info.identityHiddenId')));
}

export function chatTitle({
  kind,
  title,
  parent,
  brand,
}: Pick<ChatRecord, 'title' | 'brand'> & {
  kind?: ChatRecord['kind'];
  parent?: ChatRecord['parent'] | null;
}): string {
  if (kind === 'saved') return t('server.savedMessages');
  if (kind === 'community' && parent && title === UPDATES_OF + parent.title) {
    return t('privateSettings.defaultChannelName', { title: parent.title });
  }
  return unprefixedGroupTitle(title, brand);
}

/** Each reason's label, and its wording in the report form where that differs. */
const REPORT_REASONS = new Map<ReportReason, [label: TextKey, said?: TextKey]>([
  ['child_safety', ['admin.childSafetyReports', 'report.childSafetyOrExploitationOfAMinor']],
  ['spam', ['admin.spamOrAdvertisingReports']],
  ['abuse', ['chat.reports.abuse', 'report.abuseOrInsultsReport']],
  ['sexual', ['admin.sexualContentReports']],
  ['violence', ['admin.violenceOrThreatsReports']],
  ['scam', ['admin.scamReports']],
  ['bullying', ['chat.reports.bullyingId', 'report.bullyingAMemberReport']],
  ['swearing', ['chat.reports.insultsOrOffensiveLanguageId']],
  ['racism', ['chat.reports.racismId']],
  ['religious', ['chat.reports.religiousOrSectarianArgumentsId']],
  ['off_topic', ['chat.reports.offTopicId']],
  [
    'talks_too_much',
    ['chat.reports.excessiveMessagingId', 'report.floodingTheChatWithMessagesReport'],
  ],
  ['other', ['admin.otherReasonReports']],
]);

/** Translates one of the server's names. Returns a name that isn't in the table unchanged. */
export function textNamed(table: Readonly<Record<string, TextKey>>, name: string): string {
  const key = Object.hasOwn(table, name) ? table[name] : undefined;
  return key ? t(key) : name;
}

export function reportReasonLabel(code: string): string {
  const reason = REPORT_REASONS.get(code as ReportReason);
  return reason ? t(reason[0]) : code;
}

/** The reasons to choose from, as pairs of code and text. */
export const reportReasonOptions = (): [code: ReportReason, text: string][] =>
  Array.from(REPORT_REASONS, ([code, [label, said]]) => [code, t(said ?? label)]);
