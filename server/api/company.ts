/*
 * Manages companies, the groups that belong to them, and what those groups cost. A group points to
 * its company through chat.brand, so a company's groups are found by going through all chats.
 * Money is kept apart from the companies, in one map by company and one by chat, whose entries
 * come into being when first asked for. Routes look a company up through found(), managed() or
 * owned(), in rising order of the rights they demand, before they change anything on it.
 */
import type { BrandChatRecord, BrandChatSpendRecord, BrandRecord } from '../../src/lib/records';
import { type Dollars, dollars } from '../../src/lib/records/money';
import { demandOwner, entered } from '../access';
import { maybe, number, text } from '../checks';
import { chatChanged } from '../posting';
import { refuse, route } from '../router';
import { brandOf, brandRecord, memberCount } from '../views';
import { type Brand, type Chat, inWorld, type World } from '../world';

/**
 * A lowercase letter and then 3 to 31 lowercase letters, digits or underscores, so 4 to 32
 * characters in all: "acme" passes, "abc" and "4cme" don't.
 */
const HANDLE = /^[a-z][a-z0-9_]{3,31}$/;
const GB = 1_073_741_824;
const MOST_A_MONTH = 100_000;
/** From this part of its budget on, a group counts as near its limit. */
const NEAR = 0.8;

interface Account {
  balance: Dollars;
  /** 0 for none. */
  monthLimit: Dollars;
}

/**
 * The three amounts make up the total that is held against monthLimit, where 0 means no limit.
 * usedBytes is only reported and doesn't enter the total.
 */
interface Spending {
  ai: Dollars;
  storage: Dollars;
  other: Dollars;
  usedBytes: number;
  monthLimit: Dollars;
}

/** Company -> its money. */
const accountsOf = inWorld(() => new Map<string, Account>());
/** Chat -> what it has cost its company this month. */
const spendingsOf = inWorld(() => new Map<string, Spending>());

/**
 * A new account is stored before it is returned, because fund() writes into the returned object
 * and the change has to last.
 */
function accountOf(world: World, company: string): Account {
  const account = accountsOf(world).get(company) ?? { balance: dollars(0), monthLimit: dollars(0) };
  accountsOf(world).set(company, account);
  return account;
}

/**
 * Works like accountOf(), so even reading the billing page creates an entry for each of the
 * company's groups. The id isn't checked here; callers have to pass that of a real chat.
 */
function spendingOf(world: World, chat: string): Spending {
  const none = dollars(0);
  const spending = spendingsOf(world).get(chat) ?? {
    ai: none,
    storage: none,
    other: none,
    usedBytes: 0,
    monthLimit: none,
  };
  spendingsOf(world).set(chat, spending);
  return spending;
}

/** Sets a company's balance and monthly limit. */
export const fund = (world: World, company: string, account: Partial<Account>) =>
  Object.assign(accountOf(world, company), account);

/** Sets what a group has cost this month, and its limit. */
export const spend = (world: World, chat: string, spending: Partial<Spending>) =>
  Object.assign(spendingOf(world, chat), spending);

const sum = ({ ai, storage, other }: Spending): Dollars => dollars(ai + storage + other);

/**
 * With a limit of 50, a group that has cost 39 is normal, from 40 on it is near_limit (50 × 0.8),
 * and at 50 it is stopped. The test for 0 has to come first: no total is below 0, so a group
 * without a limit would count as stopped.
 */
function statusOf(spending: Spending): string {
  const { monthLimit } = spending;
  if (monthLimit === 0 || sum(spending) < monthLimit * NEAR) return 'normal';
  return sum(spending) < monthLimit ? 'near_limit' : 'stopped';
}

const chatsOf = (world: World, { id }: Brand): Chat[] =>
  [...world.chats.values()].filter((chat) => chat.brand === id);

/**
 * Adds up the member counts of the groups, so someone who is in two of them counts twice. Private
 * groups are included, which means that the number of groups can be higher than the length of the
 * list a stranger gets.
 */
export function companyRecord(world: World, brand: Brand): BrandRecord {
  const chats = chatsOf(world, brand);
  return {
    ...brandRecord(world, brand),
    about: brand.about,
    groups: chats.length,
    members: chats.reduce((count, chat) => count + memberCount(chat), 0),
  };
}

/**
 * Membership goes before a ban, and a ban before a pending request. A reader with none of these
 * gets no status key at all.
 */
function standing(chat: Chat, reader: string): Pick<BrandChatRecord, 'status'> {
  if (chat.members.has(reader)) return { status: 'member' };
  if (chat.banned.has(reader)) return { status: 'banned' };
  return chat.joinRequests.has(reader) ? { status: 'pending' } : {};
}

const chatRecord = (world: World, chat: Chat, reader: string): BrandChatRecord => ({
  id: chat.id,
  title: chat.title,
  avatar: world.picture(chat.avatar),
  kind: chat.kind,
  handle: chat.handle,
  format: chat.format,
  visibility: chat.visibility,
  member_count: memberCount(chat),
  brand: brandOf(world, chat),
  ...standing(chat, reader),
});

/**
 * An id goes before a handle. The search by handle is a function so that it runs only when there
 * is no such id.
 */
function found(world: World, name: string): Brand {
  const byHandle = () => [...world.brands.values()].find(({ handle }) => handle === name);
  return world.brands.get(name) ?? byHandle() ?? refuse(404, 'brand_not_found');
}

/** The company, if the account runs it. */
function managed(world: World, id: string, me: string): Brand {
  const brand = world.brands.get(id) ?? refuse(404, 'brand_not_found');
  if (!brand.managers.includes(me)) refuse(403, 'forbidden');
  return brand;
}

/**
 * The first entry in managers is the owner. Code that changes the list has to keep that entry
 * first.
 */
function owned(world: World, id: string, me: string): Brand {
  const brand = managed(world, id, me);
  if (brand.managers[0] !== me) refuse(403, 'owner_only');
  return brand;
}

/**
 * Returns the trimmed name, so that spaces neither count towards the two characters needed nor get
 * stored.
 */
function readName(name: string): string {
  const read = name.trim();
  return read.length < 2 ? refuse(400, 'bad_name') : read;
}

/**
 * Both ends are allowed: 0 lifts the limit, and 100 000 is the highest one.
 */
function readLimit(limit: number): Dollars {
  return limit < 0 || limit > MOST_A_MONTH ? refuse(400, 'bad_month_limit') : dollars(limit);
}

const name = text(0, 60);
const about = text(0, 300);
const limit = { month_limit: number() };

export const companyRoutes = [
  route('GET', '/me/brands', {}, ({ world, me }) => ({
    brands: [...world.brands.values()]
      .filter((brand) => brand.managers.includes(me))
      .map((brand) => brandRecord(world, brand)),
  })),

  route('POST', '/brands', { body: { name, handle: text(0, 32), about } }, (call) => {
    const { world, me, body } = call;
    if (!HANDLE.test(body.handle)) refuse(400, 'bad_handle');
    if ([...world.brands.values()].some(({ handle }) => handle === body.handle)) {
      refuse(409, 'handle_taken');
    }
    // The creator becomes the first manager and thereby the owner. readName() can still refuse
    // while this object is being built; since the company is stored only afterwards, nothing is
    // left of a refused one.
    const brand: Brand = {
      id: world.newId('br_'),
      name: readName(body.name),
      handle: body.handle,
      avatar: null,
      verified: false,
      about: body.about,
      managers: [me],
    };
    world.brands.set(brand.id, brand);
    return { brand: { id: brand.id } };
  }),

  route('GET', '/brands/:brand', {}, ({ world, me, at }) => {
    // This is the one route that also takes a handle in the address. The others look up by id.
    const brand = found(world, at.brand);
    return {
      brand: companyRecord(world, brand),
      chats: chatsOf(world, brand)
        .filter((chat) => chat.visibility !== 'private' || chat.members.has(me))
        .map((chat) => chatRecord(world, chat, me)),
      can_manage: brand.managers.includes(me),
    };
  }),

  route(
    'PATCH',
    '/brands/:brand',
    { body: { name: maybe(name), about: maybe(about), avatar_key: maybe(text(1, 200)) } },
    ({ world, me, at, body }) => {
      const brand = managed(world, at.brand, me);
      if (body.name !== undefined) brand.name = readName(body.name);
      brand.about = body.about ?? brand.about;
      brand.avatar = body.avatar_key ?? brand.avatar;
      // A group's record carries its company too, so each group has to be announced as changed.
      for (const chat of chatsOf(world, brand)) chatChanged(world, chat);
    },
  ),

  ...(['PUT', 'DELETE'] as const).map((method) =>
    route(
      method,
      '/brands/:brand/chats/:id',
      method === 'PUT' ? { body: {} } : {},
      ({ world, me, at }) => {
        // The caller needs rights on both sides: to own the chat and to be a manager of the
        // company.
        const { chat, member } = entered(world, at.id, me);
        demandOwner(member);
        const brand = managed(world, at.brand, me);
        if (chat.parent !== null) refuse(403, 'forbidden');
        // This holds for removal as well: a group of another company can't be detached by way of
        // this one. Adding a group twice, or removing one that has no company, passes and leaves
        // the value as it was.
        if (chat.brand !== null && chat.brand !== brand.id) refuse(409, 'chat_already_branded');
        chat.brand = method === 'PUT' ? brand.id : null;
        chatChanged(world, chat);
      },
    ),
  ),

  route('GET', '/brands/:brand/billing', {}, ({ world, me, at }) => {
    const brand = managed(world, at.brand, me);
    const { balance, monthLimit } = accountOf(world, brand.id);
    const chats = chatsOf(world, brand);
    // Counts the groups that belong to the company now. When a group is detached, its costs leave
    // this total with it.
    const spent = chats.reduce((total, { id }) => total + sum(spendingOf(world, id)), 0);
    return {
      balance,
      month_spent: dollars(spent),
      month_limit: monthLimit,
      chats: chats.map(({ id, title }): BrandChatSpendRecord => {
        const spending = spendingOf(world, id);
        const { ai, storage, other } = spending;
        return {
          id,
          title,
          status: statusOf(spending),
          ai,
          storage,
          other,
          used_bytes: spending.usedBytes,
          free_bytes: world.pricing.storage_free_gb * GB,
          month_limit: spending.monthLimit,
        };
      }),
      managers: brand.managers.slice(1).map((id) => {
        // The owner was cut off by slice(1), so only the further managers are listed. If an
        // account is no longer there, its name and username are empty.
        const account = world.accounts.get(id);
        return { id, name: account?.name ?? '', username: account?.username ?? '' };
      }),
      can_edit_managers: brand.managers[0] === me,
    };
  }),

  route('PUT', '/brands/:brand/billing', { body: limit }, ({ world, me, at, body }) => {
    const { id } = managed(world, at.brand, me);
    // Only the limit is passed on, so Object.assign leaves the balance untouched.
    fund(world, id, { monthLimit: readLimit(body.month_limit) });
  }),

  route('PUT', '/brands/:brand/chats/:id/budget', { body: limit }, ({ world, me, at, body }) => {
    const { id } = managed(world, at.brand, me);
    // An unknown chat gives undefined here, which equals no id, so it is refused like a group of
    // another company. The check must precede spend(), which would create an entry for whatever id
    // it gets.
    if (world.chats.get(at.id)?.brand !== id) refuse(404, 'chat_not_found');
    spend(world, at.id, { monthLimit: readLimit(body.month_limit) });
  }),

  route(
    'POST',
    '/brands/:brand/managers',
    { body: { username: text(1, 64) } },
    ({ world, me, at, body }) => {
      const brand = owned(world, at.brand, me);
      const username = body.username.replace(/^@/, '').toLowerCase();
      const account = [...world.accounts.values()].find((one) => one.username === username);
      if (!account || account.deleted) return refuse(404, 'brand_manager_not_found');
      // New managers go to the end, which keeps the owner first. Adding someone twice changes
      // nothing.
      if (!brand.managers.includes(account.id)) brand.managers.push(account.id);
    },
  ),

  route('DELETE', '/brands/:brand/managers/:account', {}, ({ world, me, at }) => {
    const brand = owned(world, at.brand, me);
    // The caller is the owner once owned() has passed, so the first condition keeps the owner in
    // the list even if the address names them. An id that isn't a manager's changes nothing.
    brand.managers = brand.managers.filter((id) => id === me || id !== at.account);
  }),
];
