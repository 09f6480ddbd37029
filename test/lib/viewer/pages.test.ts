/*
 * Checks what the full-screen viewer may show and offer. viewerPages picks the pages from the
 * link's parameters and the loaded messages, mediaAccess decides again for an open page from the
 * current messages, and viewerMenu lists the actions for the message. The cases therefore cover a
 * photo from its opening, through later changes to its message or the user's role, to its menu.
 */
import { mediaUrl } from '@/lib/media';
import { PRIVATE_SEQUENCE_START } from '@/lib/private-messages';
import type { ChatRecord, MessageRecord } from '@/lib/records';
import type { ViewerParams } from '@/ui/common/open-viewer';
import { mediaAccess, viewerPages } from '@/ui/viewer/pages';
import { viewerMenu } from '@/ui/viewer/viewer-menu';
import { aChat, aMessage, aPerson } from '../../records';

// The page's module, which receives no push: the phone's needs native code.
jest.mock('@/platform/push', () => jest.requireActual('../../../src/platform/push.ts'));

/**
 * The fields come last, so a case can replace the kind or the media key made from the sequence
 * number.
 */
const photo = (seq: number | null, fields: Partial<MessageRecord> = {}) =>
  aMessage({ kind: 'image', text: '', seq, media: { key: `c/lobby/f${seq}.jpg` }, ...fields });

/**
 * Only 1, 3 and 6 can become pages. The others have no picture, are hidden, have expired, or have
 * no sequence number yet.
 */
const timeline = [
  photo(1),
  aMessage({ seq: 2 }),
  photo(3, { kind: 'video' }),
  photo(4, { hidden: true }),
  photo(5, { media: { key: 'c/lobby/f5.jpg', expired: true } }),
  photo(6, { local_uri: 'file:///own.jpg' }),
  photo(null),
];

test('the pressed photo opens among the chat’s other loaded photos and videos', () => {
  // The link's parameters are text, so '3' has to find the message with the number 3.
  const { pages, first } = viewerPages({ chat: 'lobby', seq: '3', uri: 'x' }, timeline);
  expect(pages.map(({ m, video }) => [m?.seq, video])).toEqual([
    [1, false],
    [3, true],
    [6, false],
  ]);
  // An index into the pages, not a sequence number: message 3 is the second of the three pages.
  expect(first).toBe(1);
  // The sender's own copy on the device is preferred to the file on the server.
  expect(pages[2]?.uri).toBe('file:///own.jpg');
});

// Without a loaded photo or video to start from, there is a single page with no message, and the
// link alone says whether it is a video.
test.each<[string, ViewerParams]>([
  ['a message that is not loaded', { chat: 'lobby', seq: '99' }],
  ['a voice file', { chat: 'lobby', seq: '2', video: '1' }],
  ['a picture on its way', {}],
])('%s is shown alone', (_, params) => {
  const uri = 'file:///own.jpg';
  const { pages, first } = viewerPages({ uri, ...params }, timeline);
  expect(pages).toEqual([{ key: 'one', uri, video: params.video === '1', m: null }]);
  expect(first).toBe(0);
});

// Browsers drop leading spaces, and tabs and line breaks anywhere, read a backslash as a slash,
// and take https: without slashes as a full address. A check of the raw text's beginning would
// therefore miss several of these. The last three start like the app's own media address, but
// climb out of its folder or continue its host name into another.
test.each([
  'https://elsewhere.example/x.png',
  '//elsewhere.example/x.png',
  '/\\elsewhere.example/x.png',
  '\\\\elsewhere.example/x.png',
  ' https://elsewhere.example/x.png',
  'ht\ttps://elsewhere.example/x.png',
  '/\n/elsewhere.example/x.png',
  'https:elsewhere.example/x.png',
  'data:image/png;base64,AAAA',
  'javascript:alert(1)',
  mediaUrl('../chats'),
  `${mediaUrl('')}\t../../chats`,
  mediaUrl('').replace('/api/m/', '.elsewhere.example/api/m/x.png'),
])('a link can’t bring %j into the viewer', (uri) => {
  expect(viewerPages({ uri }).pages[0]!.uri).toBe('');
});

// These three kinds of address pass unchanged: media on the server, and files that the browser
// itself holds.
test.each([mediaUrl('c/lobby/f1.jpg'), 'blob:http://localhost/1', 'opfs:/documents/1.jpg'])(
  'the app’s own %s is shown',
  (uri) => expect(viewerPages({ uri }).pages[0]!.uri).toBe(uri),
);

describe('a private photo', () => {
  // Numbers from this start on belong to private messages, and private_thread names the member
  // whose thread it is.
  const secret = photo(PRIVATE_SEQUENCE_START + 1, { private: true, private_thread: 'u_ann' });
  const page = { key: secret.id, uri: 'x', video: false, m: secret };
  const params = { chat: 'lobby', seq: String(secret.seq) };
  // The page keeps the message it was opened with, while the list holds the current ones. The last
  // two cases show that the list decides: a message that is gone or deleted closes the page, even
  // for its sender.
  test.each<[string, Partial<ChatRecord>, string, MessageRecord[], boolean]>([
    ['to its sender', {}, 'u_ann', [secret], true],
    ['to no other member', {}, 'u_bob', [secret], false],
    ['to the owner', { role: 'owner' }, 'u_bob', [secret], true],
    ['to no former member', { role: null }, 'u_ann', [secret], false],
    ['no more once it is gone', {}, 'u_ann', [], false],
    ['no more once it is deleted', {}, 'u_ann', [{ ...secret, kind: 'deleted' }], false],
  ])('is shown %s', (_, chat, myId, messages, allowed) => {
    const access = mediaAccess(page, { params, chat: aChat(chat), messages, myId });
    // The media counts as protected in every case, also where it is refused.
    expect(access).toMatchObject({ allowed, protectedMedia: true });
    // A refused page gives out no message either, so no menu can be built from it.
    expect(access.message !== null).toBe(allowed);
  });
});

// With no message to ask, the decision rests on the link's own marks, protected and privateThread,
// and on the user's role.
test('a file of a private thread is shown only to its member and the team that reads private messages', () => {
  const params = { chat: 'lobby', seq: '7', protected: '1', privateThread: 'u_ann' };
  const page = { key: 'one', uri: 'x', video: false, m: null };
  const isAllowed = (myId: string, chat: Partial<ChatRecord> = {}) =>
    mediaAccess(page, { params, chat: aChat(chat), messages: [], myId }).allowed;
  expect(isAllowed('u_ann')).toBe(true);
  expect(isAllowed('u_bob')).toBe(false);
  // Being an admin isn't enough here: this chat's private messages go to the coaches. The owner
  // may see them regardless.
  expect(isAllowed('u_bob', { role: 'admin', private_to: 'coaches' })).toBe(false);
  expect(isAllowed('u_bob', { role: 'owner' })).toBe(true);
});

// viewerPages would leave a hidden photo out on opening, but one that is already open stays
// allowed. The message returned is the current one, not the page's older copy.
test('an open photo stays when its message changes, and the menu follows the message', () => {
  const page = { key: 'm_1', uri: 'x', video: false, m: photo(1) };
  const now = photo(1, { hidden: true });
  const around = { params: { chat: 'lobby' }, chat: aChat(), messages: [now], myId: 'u_me' };
  expect(mediaAccess(page, around)).toEqual({ protectedMedia: false, allowed: true, message: now });
});

const BOB = { sender: aPerson('bob') };
/**
 * In the order of the menu, which the cases check too. slice(1, 3) gives 'All media' and 'Show in
 * chat'.
 */
const ALL = ['Save to gallery', 'All media', 'Show in chat', 'Reply', 'Share'];
// Locked photos lose saving, replying and sharing, even for an admin. Delete is there for the
// user's own photo, for anything in the saved chat, and for an admin whose permissions include it.
test.each<[string, Partial<ChatRecord>, Partial<MessageRecord>, boolean, string[]]>([
  ['another member’s photo', { can_post: true }, BOB, false, ALL],
  ['the user’s own photo', { can_post: true }, {}, false, [...ALL, 'Delete']],
  ['a locked photo', {}, BOB, true, ['All media', 'Show in chat']],
  [
    'a saved photo',
    { kind: 'saved', can_post: true },
    BOB,
    false,
    ['Save to gallery', 'Show in chat', 'Reply', 'Share', 'Delete'],
  ],
  [
    'a locked photo for an admin who can’t delete',
    { role: 'admin', my_perms: ['pin'] },
    BOB,
    true,
    ALL.slice(1, 3),
  ],
  [
    'a locked photo for an admin who can delete',
    { role: 'admin', my_perms: ['delete'] },
    BOB,
    true,
    [...ALL.slice(1, 3), 'Delete'],
  ],
])('the viewer’s menu of %s', (_, chat, fields, locked, titles) => {
  // The lock is handed in, not worked out from the chat, so a case can combine it with any role.
  const state = { chat: aChat(chat), myId: 'u_ann', locked, hasOriginal: false };
  const items = viewerMenu({ ...state, message: photo(1, fields) }, () => undefined);
  expect(items.map(({ title }) => title)).toEqual(titles);
});
