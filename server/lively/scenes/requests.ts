/*
 * Sends private requests to the teams of existing communities and takes some of them further:
 * held, declined, or accepted with a chat of their own. An accepted request passes through `ask`
 * and then `accept`, which returns the chat for the messages and closing time that follow.
 * c_markets, c_photo and c_course must exist beforehand.
 */
import { blockSender, openRequest } from '../../api/private-request';
import { openSupport } from '../../api/support';
import { TEXTS } from '../../texts';
import type { PrivateRequest, World } from '../../world';
import { DAY, HOUR, leaveUnread, MINUTE, plan, tell } from '../scenery';

/** Sends a request to a group's team; `change` sets fields such as its status. */
const ask = (
  world: World,
  chat: string,
  student: string,
  hoursAgo: number,
  texts: string[],
  change: Partial<PrivateRequest> = {},
): PrivateRequest =>
  openRequest(world, world.chats.get(chat)!, student, texts, {
    createdAt: world.now() - hoursAgo * HOUR,
    ...change,
  });

/** Accepts a request `hoursAgo` and opens its private chat. */
function accept(world: World, request: PrivateRequest, coach: string, hoursAgo: number) {
  // One moment serves for both the decision and the opening of the chat. `hoursAgo` has to be
  // smaller than the one given to `ask`, or the answer would come before the question.
  const at = world.now() - hoursAgo * HOUR;
  const chat = openSupport(world, world.chats.get(request.chat)!, request, coach, at);
  // Changes the request in place and stores the chat's id, which links the two.
  Object.assign(request, { status: 'accepted', decidedAt: at, supportChat: chat.id });
  return chat;
}

/**
 * Blank lines between the parts make this one message of three paragraphs, sent together with a
 * short second message.
 */
const LONG_STORY = [
  'مرحبًا، انضممت إلى المجتمع قبل شهرين وتعلّمت الكثير، شكرًا لكم.',
  'لكنني منذ التحديث الأخير لا أرى قسم الملفات، لا على هاتفي القديم ولا على جهاز أخي. ',
  'جربت الخروج والدخول مرتين، وحذفت التطبيق وأعدت تثبيته، وغيّرت الشبكة أيضًا.',
].join('\n\n');

/** Private requests for their writers and the teams: waiting, on hold, declined, accepted. */
export function requests(world: World) {
  ask(world, 'c_markets', 'u_tariq', 20, ['هل يمكن نشر إعلان لدورتي هنا؟'], { held: true });
  ask(world, 'c_markets', 'u_khalid', 9, [
    LONG_STORY,
    'نسيت أن أقول: جهازي يعمل بنظام Android 12.',
  ]);
  ask(world, 'c_markets', 'u_noor', 6, ['أريد المساعدة في تنظيم لقاء الخميس.']);
  ask(world, 'c_markets', 'u_salma', 2, [
    'السلام عليكم، لا أستطيع فتح تقرير الأسبوع.',
    'جربت من جهازين مختلفين.',
    'https://example.com/report-error',
  ]);
  ask(world, 'c_photo', 'u_sam', 3, [
    'Could I show my prints at the next walk?',
    'About ten of them.',
  ]);
  blockSender(world, 'c_markets', 'u_peter', world.now() - 3 * DAY);
  blockSender(world, 'c_markets', 'u_yousef', world.now() - 2 * HOUR);
  // The request is 30 hours old and the refusal 4, so it waited 26 hours for its answer.
  const declined = { status: 'rejected', decidedAt: world.now() - 4 * HOUR } as const;
  ask(world, 'c_course', 'u_sam', 30, ['Is there a version of the course in English?'], declined);

  const question = ask(world, 'c_markets', 'u_sam', 5, [
    'Hello, I have a question about my membership.',
  ]);
  const open = accept(world, question, 'u_layla', 1);
  // An age of 0 minutes: the coach writes just now, an hour after accepting, and this is the one
  // unread message for u_sam.
  tell(world, open, [[0, 'u_layla', 'Hi Sam! Of course, what is it about?']]);
  leaveUnread(open, { u_sam: 1 });

  const refund = ask(world, 'c_markets', 'u_sam', 40, ['My invoice shows the wrong name.']);
  const closing = accept(world, refund, 'u_omar', 30);
  tell(world, closing, [
    [24 * 60 - 12, 'u_omar', 'Thanks, I have passed it on. Is there anything else?'],
  ]);
  // The last message is 1428 minutes old, so closing 12 minutes from now falls exactly 24 hours
  // after it. Change the two numbers together.
  closing.support!.closesAt = world.now() + 12 * MINUTE;
  leaveUnread(closing, {});

  const thanks = ask(world, 'c_markets', 'u_huda', 90, ['كيف أغيّر بريدي الإلكتروني؟']);
  const over = accept(world, thanks, 'u_layla', 80);
  tell(world, over, [
    [79 * 60, 'u_layla', 'من الإعدادات، ثم الحساب. يوم سعيد!'],
    [55 * 60, 'u_layla', TEXTS.supportClosed, { kind: 'system' }],
  ]);
  // The closing time matches the system message of 55 hours ago, which again comes 24 hours after
  // the coach's last words.
  Object.assign(over.support!, { closed: true, closesAt: world.now() - 55 * HOUR });
  leaveUnread(over, {});

  const markets = world.chats.get('c_markets')!;
  // These wait in the markets chat itself, not in a private one.
  plan(world, markets, 'u_layla', 40 * MINUTE, 'يبدأ لقاء اليوم بعد عشر دقائق.');
  plan(world, markets, 'u_omar', DAY, 'صباح الخير! ملخص أمس في قناة التحديثات.');
}
