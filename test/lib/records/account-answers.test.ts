/*
 * Covers the answers about accounts, devices, verification and private requests. The big table
 * pairs each call with a sparse answer and hands it to `allowsTheLeast`; the tests below it then
 * show what becomes of missing or unreadable values. Depending on the field, these are filled with
 * an empty value, turned into null, dropped from their list, or cause the whole answer to be
 * rejected.
 */
import { readAnswer } from '@/lib/records/answers';
import { completeMe, completeVerification } from '@/lib/records/complete';
import { allowsTheLeast } from './least';

const place = { city: 'Lyon', country: 'FR' };
const eve = { id: 'u_eve', name: 'Eve', username: 'eve' };
/**
 * Shared by three lists of requests below, so a field added here loosens the check for all of
 * them. `as const` keeps 'held' a literal type instead of a plain string.
 */
const request = {
  id: 'pr_1',
  student_id: 'u_eve',
  parent_chat_id: 'club',
  parent_title: 'Club',
  status: 'held',
  held: true,
  created_at: 5,
} as const;
const attempt = {
  id: 'va_1',
  code: 'KLV-1',
  status: 'pending',
  provider: { method: 'manual', inbox: '' },
} as const;

// Each key is the method and the path with placeholders for ids. Keep the answers as small as they
// are: a field added for convenience would hide that the app had begun to depend on it.
allowsTheLeast({
  'GET /me': { user: { id: 'u_new' } },
  'GET /username-check': { ok: true },
  'GET /pricing': {},
  'GET /app/store-update': {},
  'GET /sessions': {
    sessions: [{ id: 's_1', device: 'Pixel 8', platform: '', last_seen: 5, current: true }],
  },
  'GET /me/emails': { primary: 'eve@kelvor.test', emails: [], max: 5, needs_profile: false },
  'POST /me/emails/verify': { joined: null },
  'GET /me/emails/preview': { groups: [] },
  'GET /me/device-links': {
    enabled: true,
    requests: [{ id: 'dl_1', device_class: 'tv', label: 'TV' }],
    devices: [{ device_class: 'mobile', label: 'Pixel 8', linked_at: 5, ...place }],
    changes: [{ device_class: 'mobile' }],
  },
  'GET /me/device-links/:id': {
    id: 'dl_1',
    label: 'TV',
    device_class: 'tv',
    addresses: ['10.0.0.2'],
    port: 5000,
    public_key: 'key',
    expires_at: 9,
  },
  'GET /admin/device-changes': {
    requests: [
      {
        id: 'dc_1',
        device_class: 'tv',
        name: '',
        email: 'eve@kelvor.test',
        reason: '',
        created_at: 5,
      },
    ],
  },
  'GET /me/protection-groups': { groups: [{ id: 'club', title: 'Club' }], next: '' },
  'GET /chats/:id/security': {
    students: [
      {
        user: eve,
        devices: [
          {
            device_class: 'mobile',
            device: 'Pixel 8',
            platform: 'android',
            last_seen: 5,
            active: true,
            excluded: false,
            session_id: 's_1',
          },
        ],
        banned: false,
      },
    ],
    events: [{ id: 'se_1', kind: 'switch', user: eve, chat_title: 'Club', at: 5 }],
    policy: {},
    can_ban: false,
  },
  'GET /chats/:id/device-events': {
    enabled: true,
    events: [{ id: 'se_1', kind: 'switch', user: { ...eve, avatar: null }, at: 5 }],
  },
  'GET /admin/devices': { events: [] },
  'GET /admin/device-link-locks': {
    locks: [{ user_id: 'u_eve', name: '', username: 'eve', next_at: 5 }],
  },
  'GET /verify/attempts/:id': { attempt },
  'POST /verify/start': { attempt },
  'GET /calls/incoming': {},
  'GET /me/private': { requests: [request], chats: [] },
  'GET /me/private-requests': { requests: [request], count: 1 },
  'GET /chats/:id/private/requests': { requests: [request], next_cursor: '', count: 1 },
  'POST /chats/:id/private/requests': { request: { id: 'pr_1' } },
  'POST /chats/:id/private/requests/:rid': null,
  'GET /chats/:id/private/blocks': {
    blocks: [{ user_id: 'u_eve', student: { name: 'Eve', avatar: null }, blocked_at: 5 }],
  },
});

test('a new account gets empty fields and no rights', () => {
  // A null name and fields that are missing altogether end up alike as empty text. The missing
  // `platform_admin` becomes false, so a gap in the answer can't grant a right.
  expect(completeMe({ id: 'u_new', name: null })).toEqual({
    id: 'u_new',
    name: '',
    username: '',
    email: '',
    avatar: null,
    bio: '',
    platform_admin: false,
  });
});

test('a provider for verification needs only its id; an account’s unreadable count is null', () => {
  // The provider stays although it has just an id, while its location without any content is
  // dropped. The metric 'abc' becomes null and not 0, which would pass for a real count.
  const sent = {
    providers: [{ id: 'x', locations: [{}] }],
    accounts: [{ id: 'a', metric: 'abc' }],
  };
  const nothing = { inbox: '', target_label: '', target_hint: '', steps: '', metric_label: '' };
  // `as never` gets the incomplete object past the type check, since the gaps are the point of the
  // test.
  expect(completeVerification(sent as never)).toEqual({
    providers: [{ id: 'x', name: '', ...nothing, locations: [] }],
    accounts: [{ id: 'a', handle: '', metric: null }],
  });
});

test('an unreadable code in a verification update is null, which keeps the known one', () => {
  // The code is a number here and is not turned into text. Only this field becomes null; the
  // status next to it is still read, so the update isn't lost.
  const news = { attempt: { status: 'pending', code: 7, provider: null } };
  expect(readAnswer('POST /verify/attempts/:id/check', news)).toEqual({
    attempt: { status: 'pending', code: null, provider: null },
  });
});

test('a list that has to be complete keeps every entry or is rejected', () => {
  // The second group has no title. Dropping it would pass off a shortened list as complete, so the
  // call throws.
  const groups = [{ id: 'club', title: 'Club' }, { id: 'den' }];
  expect(() => readAnswer('GET /me/emails/preview', { groups })).toThrow('bad_answer');
  // Neither session is fully readable: one has a time that is no number, the other none at all.
  // Both stay, as a session left out would be hidden from the user.
  const sessions = [{ id: 's_1', last_seen: 'soon' }, { id: 's_2' }];
  expect(readAnswer('GET /sessions', { sessions }).sessions).toHaveLength(2);
});
