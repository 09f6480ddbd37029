/*
 * Holds a fixed list of people with their languages and works out from it which language a chat
 * runs in and who fits there. The lookups go through `PEOPLE` by account id, while sign-in guests
 * are tied to people by name alone. `languageIn` settles a chat's language, and `speaksIn`
 * compares an account against that result. Nothing here changes at run time, so the answers depend
 * only on the arguments.
 */
import type { Chat } from '../world';
import type { Language } from './dialogues';

/** Accounts for a look around; all have the same sign-in code. */
export const GUESTS = [
  { role: 'owner', email: 'owner@kelvor.test', name: 'ليلى حداد' },
  { role: 'admin', email: 'admin@kelvor.test', name: 'Omar Farouk' },
  { role: 'member', email: 'member@kelvor.test', name: 'Sam Rivera' },
  { role: 'platform staff', email: 'staff@kelvor.test', name: 'Ingrid Solheim' },
  { role: 'a new account', email: 'new@kelvor.test', name: '' },
];

/**
 * The first four names must stay equal, character for character, to those in `GUESTS`, as
 * `isGuest` has no other link between the lists. The language must stay in fourth place, where
 * `languageOf` and `speakers` read it.
 */
export const PEOPLE: [id: string, name: string, username: string, language: Language][] = [
  ['u_layla', 'ليلى حداد', 'layla_haddad', 'ar'],
  ['u_omar', 'Omar Farouk', 'omar_farouk', 'ar'],
  ['u_sam', 'Sam Rivera', 'sam_rivera', 'en'],
  ['u_ingrid', 'Ingrid Solheim', 'ingrid_s', 'en'],
  ['u_khalid', 'خالد بن عبد الرحمن آل منصور الشهراني', 'khalid_sh', 'ar'],
  ['u_noor', 'نور الدين', 'nooreddin', 'ar'],
  ['u_huda', 'هدى العلي', 'huda_alali', 'ar'],
  ['u_yousef', 'يوسف', 'yousef_k', 'ar'],
  ['u_mariam', 'مريم الكعبي', 'mariam_kaabi', 'ar'],
  ['u_tariq', 'طارق زيدان', 'tariq_zidan', 'ar'],
  ['u_salma', 'سلمى', 'salma_93', 'ar'],
  ['u_faisal', 'فيصل القحطاني', 'faisal_q', 'ar'],
  ['u_grace', 'Grace Okonkwo', 'grace_ok', 'en'],
  ['u_peter', 'Peter Featherstonehaugh-Montgomery', 'peter_fm', 'en'],
  ['u_mei', 'Mei Tanaka', 'mei_tanaka', 'en'],
  ['u_jonas', 'Jonas Lindqvist', 'jonas_l', 'en'],
  ['u_ada', 'Ada Brightwater', 'ada_bright', 'en'],
  ['u_ravi', 'Ravi', 'ravi_photo', 'en'],
  ['u_chloe', 'Chloé Beaumont', 'chloe_b', 'fr'],
  ['u_mathieu', 'Mathieu de La Rochefontaine', 'mathieu_lr', 'fr'],
  ['u_elodie', 'Élodie', 'elodie_rando', 'fr'],
  ['u_lucia', 'Lucía Fernández', 'lucia_fdez', 'es'],
  ['u_andres', 'Andrés María Etxeberria Goikoetxea', 'andres_etx', 'es'],
  ['u_pilar', 'Pilar', 'pilar_cocina', 'es'],
];

/**
 * Goes from id to name to guest: `u_layla` is found under the same name in `GUESTS`, `u_khalid` is
 * not. The guest with the empty name matches nobody in `PEOPLE`, and an unknown id gives false.
 */
export const isGuest = (account: string): boolean =>
  PEOPLE.some(([id, name]) => id === account && GUESTS.some((guest) => guest.name === name));

/**
 * Undefined for an account outside `PEOPLE`; the callers rely on that to fall through with `??`.
 */
const languageOf = (account: string): Language | undefined =>
  PEOPLE.find(([id]) => id === account)?.[3];

/** The language of the chat's owner, or of a support chat's member; else that of the account. */
export const languageIn = (chat: Chat, account: string): Language =>
  languageOf(chat.support?.student ?? chat.createdBy) ?? languageOf(account) ?? 'en';

/**
 * An account outside `PEOPLE` has no language of its own, so `languageIn` stands on both sides and
 * the answer is true. `u_sam` (en) in a chat created by `u_layla` (ar) gives false.
 */
export const speaksIn = (chat: Chat, account: string): boolean =>
  (languageOf(account) ?? languageIn(chat, account)) === languageIn(chat, account);

/**
 * Ids come in the order of `PEOPLE`: 'es' gives `u_lucia`, `u_andres`, `u_pilar`.
 */
export const speakers = (language: Language) =>
  PEOPLE.filter(([, , , spoken]) => spoken === language).map(([id]) => id);
