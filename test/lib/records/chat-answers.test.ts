/*
 * Covers the answers about chats, messages, files and what surrounds them. The table hands sparse
 * answers to `allowsTheLeast`, and one test follows for the list of blocked users, where an entry
 * must outlast the loss of everything but its id.
 */
import { readAnswer } from '@/lib/records/answers';
import { allowsTheLeast } from './least';

const sender = { id: 'u_ann', name: 'Ann' };
/**
 * Stands in several answers below, from the search to the mentions. A field added here would
 * loosen the check for each of those calls at once.
 */
const message = { id: 'm_1', seq: 1, kind: 'text', text: 'hi', sender, created_at: 5 } as const;
const chat = { id: 'c_runners', kind: 'group', format: 'group', title: 'Runners' } as const;
const file = {
  id: 'f_1',
  kind: 'file',
  url: 'https://kelvor.example/m/c/c_runners/1.pdf',
  size: 9,
  created_at: 5,
  seq: 1,
  private: false,
  archived: false,
} as const;
/**
 * Zeros are real values and not gaps. Where these counts are used, `win_rate` is null beside them,
 * as there is no rate without a result.
 */
const stats = { wins: 0, losses: 0, open: 0, closed: 0, cancelled: 0, net_pct: 0 };

// Some answers vary their form on purpose: `private_chat` comes as 0 next to `private_msg` as
// true, so a flag may be a number or a boolean.
allowsTheLeast({
  'GET /sync': { chats: [chat] },
  'POST /saved': { chat: { id: 'sv_ann' } },
  'GET /chats/:id': { chat },
  'GET /chats/:id/private-settings': { private_chat: 0, private_msg: true, private_to: 'staff' },
  'POST /support/:id/close': { status: 'closed' },
  'GET /chats/:id/search': { messages: [message] },
  'GET /chats/:id/scheduled': {
    scheduled: [{ id: 's_1', send_at: 5, sender, text: '', kind: 'image' }],
  },
  'GET /chats/:id/messages': { messages: [message] },
  'POST /chats/:id/read': {},
  'POST /chats/:id/clear': {},
  'GET /chats/:id/mentions': {
    messages: [message],
    has_older: false,
    unread_seqs: [],
    unread_count: 0,
  },
  'GET /chats/:id/messages/:seq/voters': {
    options: [{ id: 'o_1', text: 'Yes', voters: [{ id: 'anon_1', name: 'Fox' }] }],
  },
  'GET /chats/:id/signals-mode': { signals: false, who: 'list', posters: [sender] },
  'GET /chats/:id/signal-stats': { ...stats, win_rate: null, recent: [] },
  'GET /users/:id': {
    user: { ...sender, username: 'ann', avatar: null, bio: '' },
    shared: [],
    blocked: false,
  },
  'GET /blocks': { users: [{ id: 'u_eve' }] },
  'GET /me/mentions': { prefs: { mode: 'all', allow: [], blocked: [], quiet: [] } },
  'PUT /me/mentions': { prefs: { mode: 'all', allow: [], blocked: [], quiet: [] } },
  'GET /emoji': { mine: [], saved: [], chat: [] },
  'GET /gifs': { items: [], next: null },
  'GET /link-preview': { url: 'https://example.org', site: 'example.org' },
  'GET /chats/:id/lessons/:lesson/card': {},
  'GET /chats/:id/bot-info': {},
  'GET /chats/:id/files': { files: [file] },
  'GET /chats/:id/storage': {},
  'GET /chats/:id/messages/:seq/file': { file: { archived: true } },
});

test('a blocked user stays on the list even if only their id is readable', () => {
  // Eve has no name and the other entry has a number for one. Dropping either would hide a block
  // that is still in force.
  const users = [{ id: 'u_eve' }, { id: 'u_mal', name: 7 }];
  expect(readAnswer('GET /blocks', { users }).users.map(({ id }) => id)).toEqual([
    'u_eve',
    'u_mal',
  ]);
});
