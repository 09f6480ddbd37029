/*
 * Stores a community's message filters and applies them to a text before it is accepted. Each rule
 * can mask its matches, mark the whole message as hidden, or refuse it. Custom emoji are checked
 * separately, and those a member may not use are dropped. Team members may use any emoji, and are
 * spared the text filters if the owner says so.
 */
import type { FilterAction, MessageFiltersRecord, TextEntityRecord } from '../../src/lib/records';
import { demandOwner, entered, isTeam } from '../access';
import { flag, list, one, text } from '../checks';
import { refuse, route } from '../router';
import { type Chat, inWorld, type Member, type World } from '../world';
import { logged } from './log';

/**
 * Shown to an owner who hasn't set anything; the filtering itself treats a missing entry as no
 * filters.
 */
const NONE: MessageFiltersRecord = {
  words: [],
  words_mode: 'off',
  phones: 'off',
  emails: 'off',
  links: 'off',
  staff_exempt: true,
};

const filtersOf = inWorld(() => new Map<string, MessageFiltersRecord>());

/** Seven digits or more, in Latin, Arabic or Persian writing. */
const PHONE = /(?:[\d٠-٩۰-۹][ ().-]{0,2}){6,}[\d٠-٩۰-۹]/g;
/** Also "ann (at) example dot com". */
const EMAIL =
  /[\w.+-]+(?:\s?@\s?|\s?[([]at[)\]]\s?)[\w-]+(?:(?:\.|\s?[([]dot[)\]]\s?|\sdot\s)[a-z]{2,})+|[\w.+-]+\sat\s[\w-]+(?:\sdot\s[a-z]{2,})+/gi;
export const LINK =
  /\bhttps?:\/\/\S+|\bwww\.\S+|(?<![@\w.-])(?:[a-z0-9-]+\.)+(?:com|net|org|io|app|dev|me)\b\S*/gi;

/**
 * Makes a word literal inside a pattern: "c++" becomes "c\+\+".
 */
const quoted = (word: string) => word.replaceAll(/[\\^$.*+?()[\]{}|]/g, String.raw`\$&`);

/** Whole words, in upper or lower case. */
const anyOf = (words: string[]) =>
  new RegExp(
    String.raw`(?<![\p{L}\p{N}])(?:${words.map(quoted).join('|')})(?![\p{L}\p{N}])`,
    'giu',
  );

interface Written {
  text: string;
  ents?: TextEntityRecord[];
}

/** Applies the community's filters to a text, or refuses it. */
export function asAllowed(world: World, chat: Chat, member: Member, written: Written) {
  const ents = written.ents?.filter(({ e }) => isTeam(member) || mayUseEmoji(world, chat, e));
  return { ents, ...filtered(world, chat, member, written.text) };
}

/** A custom emoji that isn't allowed is shown as the plain one in the text. */
function mayUseEmoji(world: World, chat: Chat, id: string): boolean {
  if (chat.emojiMode === 'all') return true;
  const own = world.emoji.get(id);
  // Under 'pack', an emoji that the world doesn't know passes, and a known one has to belong to
  // this chat.
  return chat.emojiMode === 'pack' && (own === undefined || own.chat === chat.id);
}

function filtered(world: World, chat: Chat, member: Member, written: string) {
  const filters = filtersOf(world).get(chat.id);
  if (!filters || (filters.staff_exempt && isTeam(member))) return { text: written, hidden: false };
  // All these patterns need the g flag, without which replaceAll throws. The search method ignores
  // a global pattern's remembered position, so sharing them between calls does no harm.
  const rules: [FilterAction, RegExp, code: string][] = [
    [filters.emails, EMAIL, 'filtered_email'],
    [filters.links, LINK, 'filtered_link'],
    [filters.phones, PHONE, 'filtered_phone'],
  ];
  // An empty list must be skipped, as its pattern would match the empty string.
  if (filters.words.length > 0)
    rules.unshift([filters.words_mode, anyOf(filters.words), 'filtered_word']);
  let left = written;
  let hidden = false;
  for (const [action, like, code] of rules) {
    // Searches the text as written and not the masked one, so dots from an earlier rule can't keep
    // a later rule from blocking or hiding the message.
    if (action === 'off' || written.search(like) < 0) continue;
    if (action === 'block') refuse(403, code);
    // Hiding leaves the text as it is; a masking rule may still change it.
    if (action === 'hide') hidden = true;
    // One dot for each character, since custom emoji are placed by their offset.
    else left = left.replaceAll(like, (match) => '•'.repeat(match.length));
  }
  return { text: left, hidden };
}

const action = one('off', 'mask', 'hide', 'block');

export const filterRoutes = [
  route('GET', '/chats/:id/filters', {}, ({ world, me, at }) => {
    const { chat, member } = entered(world, at.id, me);
    demandOwner(member);
    return { filters: filtersOf(world).get(chat.id) ?? NONE };
  }),

  route(
    'PUT',
    '/chats/:id/filters',
    {
      body: {
        words: list(text(2, 100), 0, 500),
        words_mode: action,
        phones: action,
        emails: action,
        links: action,
        staff_exempt: flag,
      },
    },
    ({ world, me, at, body }) => {
      const { chat, member } = entered(world, at.id, me);
      demandOwner(member);
      // Replaces the whole set, so the client must send every field.
      filtersOf(world).set(chat.id, body);
      // Records that the filters changed, but not the words.
      logged(world, chat, member, 'settings', { detail: { filters: true } });
    },
  ),
];
