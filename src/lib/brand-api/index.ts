/** Companies: the pages under which people list the groups and channels of one business. */
import { path } from '../api';
import { badAnswer, ApiError } from '../api-error';
import { ask } from '../ask';
import { pickAvatar, uploadAvatar } from '../avatar';
import type { Dollars } from '../currency';
import type {
  BrandBillingRecord,
  BrandDetailsRecord,
  BrandRecord,
  BrandReference,
  Done,
} from '../records';

export const LONGEST_NAME = 60;
export const LONGEST_HANDLE = 32;
export const LONGEST_ABOUT = 300;

export const isBrandHandle = (text: string): boolean => /^[a-z][a-z0-9_]{3,31}$/.test(text);
export const isBrandName = (text: string): boolean => text.trim().length >= 2;

type Words = Pick<BrandRecord, 'name' | 'about'>;

const trimmed = ({ name, about }: Words): Words => ({ name: name.trim(), about: about.trim() });

/** Those that the user manages. */
export async function fetchOwnBrands(): Promise<BrandReference[]> {
  const answer = await ask<{ brands?: BrandReference[] } | null>('GET', '/me/brands');
  return answer?.brands ?? [];
}

export async function fetchBrand(handleOrId: string): Promise<BrandDetailsRecord> {
  const answer = await ask<Partial<BrandDetailsRecord> | null>('GET', path`/brands/${handleOrId}`);
  const { brand, chats, can_manage = false } = answer ?? {};
  if (!brand || !Array.isArray(chats)) throw new ApiError(404, 'brand_not_found');
  return { brand, chats, can_manage };
}

/** Gives the new company's id. */
export async function createBrand(words: Words & { handle: string }): Promise<string> {
  const { handle } = words;
  const body = { ...trimmed(words), handle };
  const answer = await ask<{ brand?: BrandReference } | null>('POST', '/brands', body);
  if (typeof answer?.brand?.id !== 'string') throw badAnswer();
  return answer.brand.id;
}

/** A temporary file with a photo, ready to be uploaded; null when the choice was given up. */
export const pickBrandPhoto = (): Promise<string | null> => pickAvatar('company');

export async function saveBrandPhoto(id: string, photo: string): Promise<void> {
  const avatar_key = await uploadAvatar(photo, id);
  await ask<Done>('PATCH', path`/brands/${id}`, { avatar_key });
}

/** The photo is a local file; without one the company keeps the one it has. */
export async function saveBrandProfile(
  id: string,
  words: Words,
  photo: string | null,
): Promise<void> {
  const avatar = photo === null ? {} : { avatar_key: await uploadAvatar(photo, id) };
  await ask<Done>('PATCH', path`/brands/${id}`, { ...trimmed(words), ...avatar });
}

/** Lists a group or a channel on the company's page, or takes it off there. */
export async function linkBrandChat(id: string, chatId: string, isLinked: boolean): Promise<void> {
  const place = path`/brands/${id}/chats/${chatId}`;
  await (isLinked ? ask<Done>('PUT', place, {}) : ask<Done>('DELETE', place));
}

export async function fetchBilling(id: string): Promise<BrandBillingRecord> {
  const answer = await ask<BrandBillingRecord | null>('GET', path`/brands/${id}/billing`);
  if (!Array.isArray(answer?.chats)) throw badAnswer();
  return answer;
}

/** What the company may spend a month, or one of its groups; 0 sets no limit. */
export async function saveMonthLimit(
  id: string,
  chatId: string | null,
  month_limit: Dollars,
): Promise<void> {
  const place =
    chatId === null ? path`/brands/${id}/billing` : path`/brands/${id}/chats/${chatId}/budget`;
  await ask<Done>('PUT', place, { month_limit });
}

export async function addBrandManager(id: string, username: string): Promise<void> {
  await ask<Done>('POST', path`/brands/${id}/managers`, { username: username.trim() });
}

export async function removeBrandManager(id: string, userId: string): Promise<void> {
  await ask<Done>('DELETE', path`/brands/${id}/managers/${userId}`);
}
