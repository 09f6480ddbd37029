import type { AcademyRecord, SupportGroupRecord } from '../../src/lib/records';
import { isTeam } from '../access';
import { list, one, text } from '../checks';
import { refuse, route } from '../router';
import { memberCount } from '../views';
import { type Academy, type Account, addChat, type Chat, newMember, type World } from '../world';
import { leave } from './member';
import { EMAIL } from './sign-in';

const HANDLE = /^[a-z][a-z0-9_]{3,31}$/;

type Coach = Academy['staff'][number];

export const academyRecord = (world: World, academy: Academy): AcademyRecord => {
  const { id, name, handle, avatar, verified, about } = academy;
  return { id, name, handle, avatar: world.picture(avatar), verified, about };
};

const accountOf = (world: World, { email }: Coach) =>
  [...world.accounts.values()].find((account) => account.email === email);

/** Updates the accounts and the courses' groups after a change of the staff. */
function settleStaff(world: World, academy: Academy) {
  const { id, name, handle, courses, staff } = academy;
  for (const account of world.accounts.values())
    account.academies = account.academies.filter((one) => one.id !== id);
  for (const person of staff) {
    const account = accountOf(world, person);
    if (!account) continue;
    const { role, nickname } = person;
    account.academies.push({ id, name, handle, role, nickname });
    for (const course of courses) {
      const chat = world.chats.get(course.chat)!;
      const isTeaching = role === 'owner' || person.courses.includes(course.id);
      if (isTeaching === isTeam(chat.members.get(account.id))) continue;
      if (isTeaching) {
        const place = role === 'owner' ? role : 'admin';
        chat.members.set(account.id, newMember(account.id, place, world.now()));
        world.hub.toAccount(account.id, { type: 'joined' });
      } else leave(world, chat, account.id);
    }
  }
}

export function addAcademy(
  world: World,
  owner: Account,
  given: Partial<Academy> & Pick<Academy, 'name' | 'handle'>,
  nickname: string,
): Academy {
  const academy: Academy = {
    id: world.newId('ac_'),
    avatar: null,
    verified: false,
    about: '',
    courses: [],
    staff: [],
    ...given,
  };
  const { email } = owner;
  academy.staff.unshift({ id: world.newId('st_'), nickname, email, role: 'owner', courses: [] });
  world.academies.set(academy.id, academy);
  settleStaff(world, academy);
  return academy;
}

const roleIn = (world: World, academy: Academy, me: string) =>
  academy.staff.find((person) => accountOf(world, person)?.id === me)?.role;

/** The academy, if the account owns it. */
function owned(world: World, id: string, me: string): Academy {
  const academy = world.academies.get(id) ?? refuse(404, 'not_found');
  if (roleIn(world, academy, me) !== 'owner') refuse(403, 'owner_only');
  return academy;
}

function standingIn(chat: Chat, me: string): SupportGroupRecord['status'] {
  if (chat.members.has(me)) return 'member';
  if (chat.banned.has(me)) return 'banned';
  return chat.joinRequests.has(me) ? 'pending' : null;
}

const coachIn = (world: World, academy: Academy, number: string): Coach => {
  const id = world.numbered(number);
  const coach = academy.staff.find((one) => one.id === id && one.role === 'coach');
  return coach ?? refuse(404, 'user_not_found');
};

const shortName = (nickname: string) => nickname.trim().length < 2;

export const academyRoutes = [
  route('GET', '/academies/:ref', {}, ({ world, me, at }) => {
    const academy = [...world.academies.values()].find(
      ({ id, handle }) => id === at.ref || handle === at.ref.toLowerCase(),
    );
    if (!academy) return refuse(404, 'not_found');
    const { courses } = academy;
    return {
      academy: academyRecord(world, academy),
      my_role: roleIn(world, academy, me),
      courses: courses.map(({ id, title }) => ({ id, title })),
      chats: [...world.chats.values()]
        .filter((chat) => chat.academy === academy.id)
        .map((chat) => ({
          id: chat.id,
          title: chat.title,
          about: chat.about,
          member_count: memberCount(chat),
          visibility: chat.visibility,
          status: standingIn(chat, me),
          course_id: courses.find((course) => course.chat === chat.id)?.id ?? null,
        })),
    };
  }),

  route(
    'POST',
    '/academies',
    {
      body: {
        name: text(0, 60),
        handle: text(0, 32),
        about: text(0, 300),
        nickname: text(0, 30),
      },
    },
    ({ world, me, body: { nickname, ...given } }) => {
      const { name, handle } = given;
      if (name.trim().length < 2) refuse(400, 'bad_name');
      if (!HANDLE.test(handle)) refuse(400, 'bad_handle');
      if ([...world.academies.values()].some((one) => one.handle === handle))
        refuse(409, 'handle_taken');
      const owner = world.accounts.get(me)!;
      const { id } = addAcademy(world, owner, given, nickname.trim() || owner.name);
      return { academy: { id } };
    },
  ),

  route('GET', '/academies/:id/staff', {}, ({ world, me, at }) => ({
    staff: owned(world, at.id, me).staff.map((person) => {
      const account = accountOf(world, person);
      const devices = [...world.sessions.values()]
        .filter((session) => session.account === account?.id)
        .map(({ deviceId }) => deviceId);
      const { id, nickname, email, role, courses } = person;
      return {
        id: world.numberOf(id),
        nickname,
        email,
        role,
        devices: new Set(devices).size,
        course_ids: courses,
      };
    }),
  })),

  route(
    'POST',
    '/academies/:id/courses',
    { body: { title: text(0, 80), visibility: one('request') } },
    ({ world, me, at, body }) => {
      const academy = owned(world, at.id, me);
      const title = body.title.trim();
      if (title.length < 2) refuse(400, 'bad_title');
      const chat = addChat(world, {
        id: world.newId('c_'),
        kind: 'community',
        title: `الدعم – ${title}`,
        visibility: body.visibility,
        academy: academy.id,
        createdBy: me,
      });
      academy.courses.push({ id: world.newId('co_'), title, chat: chat.id });
      settleStaff(world, academy);
    },
  ),

  route(
    'POST',
    '/academies/:id/staff',
    { body: { email: text(0, 200), nickname: text(0, 30), course_ids: list(text(1, 64)) } },
    ({ world, me, at, body }) => {
      const academy = owned(world, at.id, me);
      const email = body.email.trim().toLowerCase();
      if (!EMAIL.test(email) || academy.staff.some((one) => one.email === email))
        refuse(400, 'bad_email');
      if (shortName(body.nickname)) refuse(400, 'bad_nickname');
      const nickname = body.nickname.trim();
      const courses = body.course_ids;
      academy.staff.push({ id: world.newId('st_'), nickname, email, role: 'coach', courses });
      settleStaff(world, academy);
    },
  ),

  route(
    'PATCH',
    '/academies/:id/staff/:staff',
    { body: { nickname: text(0, 30), course_ids: list(text(1, 64)) } },
    ({ world, me, at, body }) => {
      const academy = owned(world, at.id, me);
      const coach = coachIn(world, academy, at.staff);
      if (shortName(body.nickname)) refuse(400, 'bad_nickname');
      Object.assign(coach, { nickname: body.nickname.trim(), courses: body.course_ids });
      settleStaff(world, academy);
    },
  ),

  route('DELETE', '/academies/:id/staff/:staff', {}, ({ world, me, at }) => {
    const academy = owned(world, at.id, me);
    const coach = coachIn(world, academy, at.staff);
    coach.courses = [];
    settleStaff(world, academy); // removes the coach from the groups
    academy.staff = academy.staff.filter((one) => one !== coach);
    settleStaff(world, academy);
  }),
];
