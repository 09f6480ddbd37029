/** Companies: pages that list the groups and channels of one business. */

import { ApiError } from '../api-error';
import { ask } from '../ask';
import { pickAvatar, uploadAvatar } from '../avatar';
import { carryOut, insist } from '../carry-out';
import type { Dollars } from '../currency';
import { addition, sameText } from '../deeds';
import { isDoneBefore, once } from '../doubt';
import type {
  BrandBillingRecord,
  BrandDetailsRecord,
  BrandRecord,
  BrandReference,
} from '../records';

export const LONGEST_NAME = 60;
export const LONGEST_HANDLE = 32;
export const LONGEST_ABOUT = 300;

export const isBrandHandle = (text: string): boolean => /^[a-z][a-z0-9_]{3,31}$/.test(text);
export const isBrandName = (text: string): boolean => text.trim().length >= 2;

/** The texts that a company shows about itself. */
export interface BrandWords {
  name: string;
  about: string;
}

export const wordsOf = ({ name, about }: BrandRecord): BrandWords => ({ name, about: about ?? '' });

const trimmed = ({ name, about }: BrandWords): BrandWords => ({
  name: name.trim(),
  about: about.trim(),
});

/** The companies that the user manages. */
export const fetchOwnBrands = async (): Promise<BrandReference[]> =>
  (await ask('GET /me/brands')).brands;

export async function fetchBrand(handleOrId: string): Promise<BrandDetailsRecord> {
  const { brand, chats, can_manage } = await ask('GET /brands/:brand', { brand: handleOrId });
  if (!brand || !chats) throw new ApiError(404, 'brand_not_found');
  return { brand, chats, can_manage: !!can_manage };
}

/** Returns the new company's id. */
export async function createBrand(words: BrandWords & { handle: string }): Promise<string> {
  const { handle } = words;
  const body = { ...trimmed(words), handle };
  const answer = await once(
    'POST /brands',
    { body },
    addition(
      'company',
      fetchOwnBrands,
      (brand, sent) => brand.handle === sent.body.handle && sameText(brand.name, sent.body.name),
    ),
  ).catch(async (error: unknown) => {
    // Handles are unique, so a company with this handle is the one that was created before.
    const earlier =
      isDoneBefore(error) && (await fetchOwnBrands()).find((one) => one.handle === handle);
    if (!earlier) throw error;
    return earlier;
  });
  return 'brand' in answer ? answer.brand.id : answer.id;
}

/** Returns a temporary file with a photo to upload, or null if the user cancelled. */
export const pickBrandPhoto = (): Promise<string | null> => pickAvatar('company');

export async function saveBrandPhoto(id: string, photo: string): Promise<void> {
  const avatar_key = await uploadAvatar(photo, id);
  await carryOut('PATCH /brands/:brand', { brand: id, body: { avatar_key } });
}

/** Omitted fields keep their current values. `photo` is a local file. */
export async function saveBrandProfile(
  id: string,
  words: Partial<BrandWords>,
  photo: string | null,
): Promise<void> {
  const avatar = photo === null ? {} : { avatar_key: await uploadAvatar(photo, id) };
  await insist(async () => {
    const { brand } = await fetchBrand(id); // another manager may have changed it
    const body = { ...trimmed({ ...wordsOf(brand), ...words }), ...avatar };
    await ask('PATCH /brands/:brand', { brand: id, body });
  });
}

/** Adds a group or channel to the company's page, or removes it. */
export async function linkBrandChat(id: string, chatId: string, isLinked: boolean): Promise<void> {
  const place = { brand: id, id: chatId };
  await (isLinked
    ? carryOut('PUT /brands/:brand/chats/:id', { ...place, body: {} })
    : carryOut('DELETE /brands/:brand/chats/:id', place));
}

export async function fetchBilling(id: string): Promise<BrandBillingRecord> {
  const answer = await ask('GET /brands/:brand/billing', { brand: id });
  return answer;
}

/** Sets the monthly spending limit of the company or one of its groups; 0 means no limit. */
export async function saveMonthLimit(
  id: string,
  chatId: string | null,
  month_limit: Dollars,
): Promise<void> {
  const body = { month_limit };
  await (chatId === null
    ? carryOut('PUT /brands/:brand/billing', { brand: id, body })
    : carryOut('PUT /brands/:brand/chats/:id/budget', { brand: id, id: chatId, body }));
}

export async function addBrandManager(id: string, username: string): Promise<void> {
  const body = { username: username.trim() };
  const managers = async () => (await fetchBilling(id)).managers;
  const named = (name: string) => name.toLowerCase();
  await once(
    'POST /brands/:brand/managers',
    { brand: id, body },
    addition(
      `team ${id}`,
      managers,
      (one, sent) => named(one.username ?? '') === named(sent.body.username),
    ),
  );
}

export async function removeBrandManager(id: string, userId: string): Promise<void> {
  await carryOut('DELETE /brands/:brand/managers/:account', { brand: id, account: userId });
}
