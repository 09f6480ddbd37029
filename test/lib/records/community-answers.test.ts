/*
 * Covers the answers about finding, joining and running a community: invites, members, payments,
 * filters, reports, statistics and access. It consists of a single call that hands
 * `allowsTheLeast` one sparse answer per request, built from a few shared records and otherwise
 * written out in place.
 */
import { cents } from '@/lib/currency';
import { allowsTheLeast } from './least';

/**
 * The bare minimum for a person. `account` adds a username and an avatar for the lists that use
 * it, so put a new field there, or in the single answer, rather than here.
 */
const layla = { id: 'u_layla', name: 'Layla' };
const account = { ...layla, username: 'layla', avatar: null };
/**
 * Calls that need more add it where they use this, such as `brand: null` for an invite: the field
 * is there, but there is no brand.
 */
const club = { id: 'c_club', title: 'Club' };

// Empty and null are used with care here. A subscriber may have an empty `user_id` and no end
// date, an invite no limit and no expiry, and a group that isn't set up for payments a null `plan`
// while its sums are still given as zero. `hours` has 24 entries, one for each hour of the day,
// even when all are 0. Where an answer is `{}`, no field at all is given, so a change that makes
// one necessary has to show up here.
allowsTheLeast({
  'GET /explore': {
    brands: [{ id: 'br_1', name: 'Tea & Co', handle: 'tea', avatar: null, verified: false }],
    featured: [{ ...club, about: 'Tea', format: 'group', visibility: 'public', joined: false }],
    users: [account],
  },
  'GET /resolve': { id: 'c_club' },
  'GET /communities/handle-check': { ok: true },
  'GET /me/invites': {
    invites: [{ chat: { ...club, brand: null }, by: { name: 'Layla', username: 'layla' } }],
  },
  'GET /invites/:token': {
    member: false,
    chat: { ...club, brand: null, format: 'group', member_count: 3 },
    state: 'active',
    needs_approval: false,
  },
  'POST /invites/:token/redeem': { status: 'pending', chat_id: 'c_club' },
  'GET /pay/session/:session': { email: 'sam@example.com' },
  'POST /chats/:id/join': { status: 'needs_verify' },
  'GET /chats/:id/join-form': { form: { questions: [], rules: '', review: false } },
  'PUT /chats/:id/join-form': { enabled: false },
  'GET /chats/:id/requests': { requests: [{ id: 'r_1', name: 'Layla', username: 'layla' }] },
  'GET /chats/:id/members': { members: [{ ...layla, role: 'admin' }] },
  'POST /chats/:id/members': { status: 'invited' },
  'POST /chats/:id/paid/cancel-renewal': { cancelled: 1 },
  'POST /chats/:id/api-keys': { key: 'kv_1' },
  'GET /chats/:id/banned': { users: [account] },
  'GET /chats/:id/invites': {
    invites: [
      {
        id: 'i_1',
        label: '',
        url: 'https://kelvor.example/i/1',
        state: 'active',
        uses: 0,
        max_uses: null,
        expires_at: null,
        needs_approval: false,
        email_locked: false,
      },
    ],
  },
  'GET /chats/:id/paid': {
    configured: false,
    plan: null,
    fee_percent: 10,
    share_url: 'https://kelvor.example/pay/c_club',
    stats: { subscribers: 0, gross_30d: cents(0), net_30d: cents(0) },
    balance: { available: cents(0), pending: cents(0), flagged: cents(0) },
  },
  'GET /chats/:id/paid/subscribers': {
    subscribers: [{ user_id: '', name: 'Layla', plan: 'month', renews: true, ends_at: null }],
  },
  'GET /chats/:id/paid/kick-cost/:uid': {
    paid: false,
    enough: true,
    debit: cents(0),
    refund: cents(0),
  },
  'GET /chats/:id/filters': {
    filters: {
      words: [],
      words_mode: 'off',
      phones: 'off',
      emails: 'off',
      links: 'off',
      staff_exempt: false,
    },
  },
  'GET /chats/:id/reports': {
    reports: [
      {
        id: 'rp_1',
        reason: 'spam',
        admin_status: 'open',
        created_at: 1,
        target_kind: 'message',
        target_id: '7',
        comment: '',
      },
    ],
  },
  'GET /chats/:id/audit': {
    events: [{ id: 'e_1', kind: 'leave', at: 1, actor: { name: 'Layla' } }],
  },
  'GET /chats/:id/insights': {
    members: { total: 1, joins: 0, leaves: 0 },
    messages: { total: 0, per_day: 0, kinds: {} },
    online_now: 0,
    series: [{ date: '2027-01-02', messages: 0 }],
    hours: Array.from({ length: 24 }, () => 0),
    top_senders: [],
    top_messages: [],
  },
  'GET /chats/:id/access': {
    mode: 'open',
    fallback: 'request',
    subscribers: 0,
    keys: [{ id: 'k_1', name: 'Key', prefix: 'kv_' }],
    sources: [{ id: 's_1', name: 'Site', kind: 'lookup' }],
    docs_url: 'https://kelvor.example/docs',
    community_id: 'c_club',
  },
  'POST /chats/:id/sources': {},
});
