/*
 * Fills the staff's desk with reports, a record of staff access, account reviews and requests to
 * change a device. The reported messages are searched for in c_markets and c_photo, so both must
 * already hold their messages. Times are given as ages and turned into an `at` field that is
 * spread into each record.
 */
import { keepAccess } from '../../api/admin-review';
import { askForChange } from '../../api/device-link';
import { report } from '../../api/report';
import { askForReview } from '../../api/verification';
import type { Message, World } from '../../world';
import { DAY, HOUR, MINUTE } from '../scenery';

/** Work for the platform's staff. */
export function staffDesk(world: World) {
  reports(world);
  const at = (ago: number) => ({ at: world.now() - ago });
  const chat_title = world.chats.get('c_markets')!.title;
  keepAccess(world, 'u_ingrid', { ...at(26 * HOUR), action: 'search', q: 'guaranteed', hits: 3 });
  keepAccess(world, 'u_ingrid', { ...at(25 * HOUR), action: 'open', chat_title });
  // Subtracting a minute from the age makes this later: the message is deleted one minute after
  // the chat was opened.
  keepAccess(world, 'u_ingrid', { ...at(25 * HOUR - MINUTE), action: 'delete', chat_title });
  askForReview(world, 'u_layla', 'snapchat', 'layla.writes', at(3 * HOUR));
  // This review comes with a link to a video, while the one above gives only a handle.
  const youtube = { ...at(20 * MINUTE), url: 'https://www.youtube.com/watch?v=kelvor' };
  askForReview(world, 'u_omar', 'youtube', '@omarcharts', youtube);
  askForChange(world, 'u_yousef', {
    ...at(5 * HOUR),
    deviceClass: 'mobile',
    reason: 'انكسرت شاشة الهاتف ولا يمكن إصلاحها.',
  });
  askForChange(world, 'u_huda', {
    ...at(2 * DAY),
    deviceClass: 'tv',
    reason: 'We moved house and left the television behind.',
  });
}

function reports(world: World) {
  const about = (chatId: string, like: (message: Message) => boolean) => {
    const { messages } = world.chats.get(chatId)!;
    // Picks the last message that fits and is not deleted, so new messages in those scenes can
    // change the target. If none fits, the destructuring throws.
    const { seq } = messages.findLast((message) => message.kind !== 'deleted' && like(message))!;
    return { kind: 'message', id: String(seq), chat: chatId, seq } as const;
  };
  // Leaves out messages by u_huda, so that nobody reports their own words.
  report(world, {
    id: 'rp_3',
    by: 'u_huda',
    reason: 'scam',
    comment: 'Asks people for their card number in private afterwards.',
    target: about('c_markets', ({ text, sender }) => text.length > 40 && sender !== 'u_huda'),
  });
  report(world, {
    id: 'rp_4',
    by: 'u_sam',
    reason: 'child_safety',
    comment: '',
    target: about('c_photo', ({ media }) => media !== null),
  });
  // Names an account without a chat, so the report is not bound to one community.
  report(world, {
    id: 'rp_5',
    by: 'u_layla',
    reason: 'bullying',
    comment: 'يرسل إهانات في الخاص',
    target: { kind: 'user', id: 'u_faisal' },
  });
  report(world, {
    id: 'rp_6',
    by: 'u_omar',
    reason: 'spam',
    comment: '',
    target: { kind: 'chat', id: 'c_robot_garage' },
  });
}
