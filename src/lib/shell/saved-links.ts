import type { Href, ImperativeRouter } from 'expo-router';
import { kvGet, kvSet } from '../db';

/** Links that need an account wait here until there is one. */
export const keepInvite = (token: string): void => kvSet('pending_invite', token);
/** `s` is the payment that the link came from. */
export const keepJoin = (id: string, s?: string): void =>
  kvSet('pending_join', { id, s: s || null });

/** Follows the links that somebody opened before signing in. `current` is the first segment of the route in front. */
export function openSavedLinks(screens: ImperativeRouter, current: string | undefined): void {
  const join = kvGet<{ id?: string; s?: string | null }>('pending_join');
  if (join?.id && current !== 'join') {
    const params = { id: join.id, ...(join.s && { s: join.s }) };
    screens.push({ pathname: '/join/[id]', params } as Href);
    kvSet('pending_join', null);
  }
  const invite = kvGet<string>('pending_invite');
  if (invite && current !== 'i') {
    screens.push(`/i/${encodeURIComponent(invite)}` as Href);
    kvSet('pending_invite', null);
  }
}
