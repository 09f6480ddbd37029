import type { Href, ImperativeRouter } from 'expo-router';
import { flushWrites, kvGet, kvSet } from '../db';
import { isChatId, isLinkToken } from '../discovery/link-parts';
import { sessionSet } from '../store/session/session-memory';

/** Written at once: this app may be closed while the user fetches the sign-in code elsewhere. */
function keep(key: string, link: unknown): void {
  kvSet(key, link);
  flushWrites().catch(() => undefined);
}

/** Keeps a link that needs an account until the user has one and the server has answered. */
export function keepInvite(token: string): void {
  if (isLinkToken(token)) keep('pending_invite', token);
}
export const forgetInvite = (): void => kvSet('pending_invite', null);
/** `s` is the payment that the link belongs to. */
export function keepJoin(id: string, s?: string): void {
  if (isChatId(id)) keep('pending_join', { id, s: isLinkToken(s) ? s : null });
}
export const forgetJoin = (): void => kvSet('pending_join', null);

/** Links opened in this run. One that the user left unanswered opens again at the next start. */
const followed = sessionSet<string>();

/** Opens links from before the sign-in. `current` is the front screen's first route segment. */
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
