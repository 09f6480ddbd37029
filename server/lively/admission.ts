import { letIn } from '../api/joining';
import { acceptRequest } from '../api/private-request';
import type { Chat, World } from '../world';

const THINKING_MS = 15_000;

/**
 * Accepts requests to join a community or to write to its team, if its owner is played by the
 * server. Those from before `start` stay open, as the world's own examples.
 */
export function admit(
  world: World,
  start: number,
  isPlayed: (chat: Chat, account: string) => boolean,
) {
  const isDue = (time: number) => time > start && time < world.now() - THINKING_MS;
  for (const chat of world.chats.values()) {
    const due = [...chat.joinRequests].filter(([, { at }]) => isDue(at));
    if (due.length > 0 && isPlayed(chat, chat.createdBy))
      for (const [account] of due) letIn(world, chat, account);
  }
  for (const request of world.requests.values()) {
    const group = world.chats.get(request.chat);
    if (request.status !== 'pending' || !isDue(request.createdAt) || !group) continue;
    if (isPlayed(group, group.createdBy)) acceptRequest(world, group, request, group.createdBy);
  }
}
