import type { Href, ImperativeRouter } from 'expo-router';
import { flushWrites, kvGet, kvSet } from '../db';
import { isChatId, isLinkToken } from '../discovery/link-parts';
import { sessionSet } from '../store/session/session-memory';

/** At once: the code to sign in with lies in another app, and this one may be closed meanwhile. */
function keep(key: string, link: unknown): void {
  kvSet(key, link);
  flushWrites().catch(() => undefined);
}

/** Links that need an account wait here until there is one, and until the server has answered what they lead to. */
export function keepInvite(token: string): void {
  if (isLinkToken(token)) keep('pending_invite', token);
}
export const forgetInvite = (): void => kvSet('pending_invite', null);
/** `s` is the payment that the link came from. */
export function keepJoin(id: string, s?: string): void {
  if (isChatId(id)) keep('pending_join', { id, s: isLinkToken(s) ? s : null });
}
export const forgetJoin = (): void => kvSet('pending_join', null);

/** Whoever goes back from one without an answer meets it again with the next start, not at once. */
const followed = sessionSet<string>();

/** Follows the links that somebody opened before signing in. `current` is the first segment of the route in front. */
export function openSavedLinks(screens: ImperativeRouter, current: string | undefined): void {
  const follow = (href: string) => {
    if (followed.has(href)) return;
    followed.add(href);
    screens.push(href as Href);
  };
  const join = kvGet<{ id?: string; s?: string | null }>('pending_join');
  if (join?.id && current !== 'join') {
    const payment = join.s ? `?s=${encodeURIComponent(join.s)}` : '';
    follow(`/join/${encodeURIComponent(join.id)}${payment}`);
  }
  const invite = kvGet<string>('pending_invite');
  if (invite && current !== 'i') follow(`/i/${encodeURIComponent(invite)}`);
}
