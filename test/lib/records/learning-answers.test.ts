/*
 * Lists the shortest answers that the app has to accept for calls about courses, academies, brands
 * and ads. allowsTheLeast makes one test of each entry: it passes the answer through readAnswer
 * and expects an equal one back. An optional field that is absent must therefore neither cause a
 * rejection nor be filled in with a default. The type of the parameter ties each answer to its
 * call name, so the compiler complains about an entry that lacks a required field.
 */
import { dollars, micros } from '@/lib/records/money';
import { allowsTheLeast } from './least';

// Falsy and odd values have to come through untouched: zero amounts, a fraction such as t: 75.9, a
// group that is null, and {} as the whole answer about the ad of a chat. In the lessons preview
// even the null between two entries must keep its place, since dropping it would make the lists
// differ.
allowsTheLeast({
  'GET /chats/:id/course': {
    course: {
      enabled: false,
      can_manage: true,
      lessons: [{ id: 'ls_1', video: { id: 'v_1', status: 'processing' } }],
    },
  },
  'GET /lessons/:id/play': { lesson: { id: 'ls_1', chat_id: 'c_1', title: 'Light' } },
  'GET /chats/:id/questions': {
    questions: [
      {
        id: 'q_1',
        user: { username: 'eve' },
        created_at: 1,
        text: 'Why?',
        lesson_id: 'ls_1',
        t: 75.9,
        answered: false,
      },
    ],
  },
  'GET /chats/:id/course/report': {
    viewers: 0,
    free_viewers: 100,
    viewer_price_usd: dollars(0.1),
    storage: { videos: 0, used: 0, free: 0, monthly_micro: micros(0), price_micro: micros(0) },
  },
  'GET /chats/:id/course/integration': { group: null },
  'POST /chats/:id/lessons': { lesson: { id: 'ls_1' } },
  'POST /chats/:id/lessons/preview': { lessons: [{ source: 'vimeo' }, null, { error: null }] },
  'POST /lessons/:id/upload': { video_id: 'v_1', part_size: 1, parts: 1 },

  'GET /academies/:ref': {
    academy: { id: 'ac_1', name: 'Bayan', handle: 'bayan', avatar: null, verified: false },
    courses: [{ id: 'co_1', title: 'Grammar' }],
    chats: [{ id: 'c_1', title: 'Help', visibility: 'private' }],
  },
  'GET /academies/:id/staff': { staff: [{ id: 's_1', nickname: 'Ann', role: 'owner' }] },
  'POST /academies': { academy: { id: 'ac_1' } },

  'GET /me/brands': { brands: [{ id: 'br_1', name: 'Olive', handle: 'olive', avatar: null }] },
  'POST /brands': { brand: { id: 'br_1' } },
  'GET /brands/:brand': {
    brand: { id: 'br_1', name: 'Olive', handle: 'olive', avatar: null },
    chats: [{ id: 'c_1', title: 'Trees', kind: 'group', format: 'group', visibility: 'public' }],
    can_manage: false,
  },
  'GET /brands/:brand/billing': {
    balance: dollars(0),
    month_spent: dollars(0),
    month_limit: dollars(0),
    chats: [],
    managers: [{ id: 'u_eve', name: 'Eve' }],
    can_edit_managers: false,
  },

  'GET /ads/info': { enabled: false },
  'GET /ads': {
    campaigns: [
      {
        id: 'ad_1',
        title: 'Trees',
        status: 'done',
        views: 0,
        spent: dollars(0),
        budget: dollars(10),
      },
    ],
  },
  'GET /admin/ads': {
    campaigns: [
      {
        id: 'ad_1',
        title: 'Trees',
        status: 'pending',
        views: 0,
        spent: dollars(0),
        budget: dollars(10),
      },
    ],
  },
  'GET /chats/:id/ad': {},
});
