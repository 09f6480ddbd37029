import type { ChatRecord } from '../../records';

/** The chat list: chats by id, their order, and the unread sets that badges and filters read. */
export interface ChatIndex {
  chats: Readonly<Record<string, ChatRecord>>;
  chatOrder: readonly string[];
  unreadChatIds: readonly string[];
  unreadGroups: number;
  unreadChannels: number;
  joinedChatCount: number;
}

export const EMPTY_CHAT_INDEX: ChatIndex = {
  chats: {},
  chatOrder: [],
  unreadChatIds: [],
  unreadGroups: 0,
  unreadChannels: 0,
  joinedChatCount: 0,
};

const isUnread = (chat: ChatRecord | undefined) => !!chat?.unread && !chat.muted;

const countsAsJoined = (chat: ChatRecord | undefined) => (chat && chat.kind !== 'saved' ? 1 : 0);

/** The counter an unread chat adds to; saved messages add to none. */
const counterOf = (chat: ChatRecord): 'unreadGroups' | 'unreadChannels' | null =>
  chat.kind === 'saved' ? null : chat.format === 'channel' ? 'unreadChannels' : 'unreadGroups';

/** Pinned chats first, then the newest. */
const listOrder = (a: ChatRecord, b: ChatRecord): number =>
  Number(!!b.pinned) - Number(!!a.pinned) || (b.last_at || 0) - (a.last_at || 0);

export function indexChats(list: readonly ChatRecord[]): ChatIndex {
  // Key by key: `Object.fromEntries` takes twenty times as long for a thousand.
  const chats: Record<string, ChatRecord> = {};
  for (const chat of list) chats[chat.id] = chat;
  const index = { ...EMPTY_CHAT_INDEX, chats };
  const unread = list.filter(isUnread);
  for (const chat of unread) {
    const counter = counterOf(chat);
    if (counter) index[counter] += 1;
  }
  return {
    ...index,
    chatOrder: [...list].sort(listOrder).map((chat) => chat.id),
    unreadChatIds: unread.map((chat) => chat.id),
    joinedChatCount: list.reduce((count, chat) => count + countsAsJoined(chat), 0),
  };
}

/** A list that is copied before its first change, so that an unchanged one keeps its identity. */
function copyOnWrite(source: readonly string[]) {
  let copy: string[] | undefined;
  return {
    get: (): readonly string[] => copy ?? source,
    remove(id: string) {
      const at = (copy ?? source).indexOf(id);
      if (at >= 0) (copy ??= [...source]).splice(at, 1);
    },
    insert(at: number, id: string) {
      (copy ??= [...source]).splice(at, 0, id);
    },
  };
}

const sameList = (a: readonly string[], b: readonly string[]) =>
  a.length === b.length && a.every((id, index) => id === b[index]);

/** Updates the index for changed and removed chats: a binary search per chat, no new sort. */
export function updateChatIndex(
  before: ChatIndex,
  changed: readonly ChatRecord[],
  removed: readonly string[] = [],
): ChatIndex {
  const chats: Record<string, ChatRecord> = { ...before.chats };
  const order = copyOnWrite(before.chatOrder);
  const unreadIds = copyOnWrite(before.unreadChatIds);
  const counts = {
    unreadGroups: before.unreadGroups,
    unreadChannels: before.unreadChannels,
    joinedChatCount: before.joinedChatCount,
  };

  const recount = (held: ChatRecord | undefined, next: ChatRecord | undefined, id: string) => {
    counts.joinedChatCount += countsAsJoined(next) - countsAsJoined(held);
    const was = isUnread(held);
    const is = isUnread(next);
    if (was && !is) unreadIds.remove(id);
    if (is && !was) unreadIds.insert(unreadIds.get().length, id);
    const from = was && held ? counterOf(held) : null;
    const to = is && next ? counterOf(next) : null;
    if (from) counts[from] -= 1;
    if (to) counts[to] += 1;
  };

  for (const id of removed) {
    recount(chats[id], undefined, id);
    delete chats[id];
    order.remove(id);
  }
  for (const chat of changed) {
    const held = chats[chat.id];
    recount(held, chat, chat.id);
    chats[chat.id] = chat;
    if (held && listOrder(held, chat) === 0) continue;
    order.remove(chat.id);
    let low = 0;
    let high = order.get().length;
    while (low < high) {
      const middle = (low + high) >> 1;
      if (listOrder(chats[order.get()[middle]!]!, chat) <= 0) low = middle + 1;
      else high = middle;
    }
    order.insert(low, chat.id);
  }
  const chatOrder = order.get();
  return {
    chats,
    chatOrder: sameList(chatOrder, before.chatOrder) ? before.chatOrder : chatOrder,
    unreadChatIds: unreadIds.get(),
    ...counts,
  };
}

const ROW_FIELDS = [
  'id',
  'kind',
  'format',
  'title',
  'avatar',
  'muted',
  'pinned',
  'unread',
  'room',
  'last_text',
  'last_sender',
  'last_at',
  'last_seq',
  'cleared_seq',
  'support',
  'parent',
  'academy_id',
  'brand',
  'official',
  'unread_mentions',
] as const;

export type ChatRow = Pick<ChatRecord, (typeof ROW_FIELDS)[number]>;

const rowData = new WeakMap<ChatRecord, ChatRow>();

/**
 * The fields that a row of the chat list shows. Rows call it on every store change, so it returns
 * the same object for the same chat.
 */
export function chatRowData(chat: ChatRecord | null | undefined): ChatRow | undefined {
  if (!chat) return undefined;
  let row = rowData.get(chat);
  if (!row) {
    row = Object.fromEntries(ROW_FIELDS.map((field) => [field, chat[field]])) as ChatRow;
    rowData.set(chat, row);
  }
  return row;
}

const sameFields = (a: object, b: object) => {
  const keys = Object.keys(a) as (keyof typeof a)[];
  return keys.length === Object.keys(b).length && keys.every((key) => a[key] === b[key]);
};

/**
 * Creates a selector that maps chats to rows. It maps only changed chats, and returns the same list
 * while no row changes. Create it once, at module level.
 */
export function projectChatList<Row extends { id: string }>(
  project: (chat: ChatRecord) => Row | null | undefined,
  compare?: (a: Row, b: Row) => number,
): (state: Pick<ChatIndex, 'chats'>) => readonly Row[] {
  let seen: ChatIndex['chats'] | undefined;
  let rowsById = new Map<string, Row | undefined>();
  let list: readonly Row[] = [];
  return ({ chats }) => {
    if (chats === seen) return list;
    const nextById = new Map<string, Row | undefined>();
    for (const [id, chat] of Object.entries(chats)) {
      const old = rowsById.get(id);
      if (seen?.[id] === chat) {
        nextById.set(id, old);
        continue;
      }
      const row = project(chat) ?? undefined;
      nextById.set(id, row && old && sameFields(row, old) ? old : row);
    }
    const rows = [...nextById.values()].filter((row) => row !== undefined);
    if (compare) rows.sort(compare);
    const unchanged =
      rows.length === list.length && rows.every((row, index) => row === list[index]);
    if (!unchanged) list = rows;
    seen = chats;
    rowsById = nextById;
    return list;
  };
}
