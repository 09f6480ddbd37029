/*
 * Walks through the chats and compares stored due times with a single reading of the clock, then
 * handles unanswered calls and video conversion once for the whole world. tick sets no timer
 * itself, so due work waits for its next call.
 */
import { supportIsOpen } from './access';
import { convertVideos } from './api/lesson-upload';
import { sendScheduled } from './api/scheduled';
import { closeSupport } from './api/support';
import { endUnanswered } from './api/voice';
import { changed, remove } from './posting';
import type { World } from './world';

/** Does what is due: scheduled messages, ends of polls, automatic deletions. */
export function tick(world: World) {
  const now = world.now();
  for (const chat of world.chats.values()) {
    for (const { id, sendAt } of chat.scheduled.values())
      if (sendAt <= now) sendScheduled(world, chat, id);
    for (const message of chat.endingPolls) {
      const { poll } = message;
      // A null closesAt would compare as 0 and close the poll at once, so only polls with a
      // closing time belong in endingPolls.
      if (!poll || poll.closed) chat.endingPolls.delete(message);
      else if (poll.closesAt! <= now) {
        chat.endingPolls.delete(message);
        poll.closed = true;
        changed(world, chat, message);
      }
    }
    for (const [message, until] of chat.preparing)
      if (until <= now) {
        chat.preparing.delete(message);
        if (message.kind !== 'video') continue;
        message.media = { ...message.media, video_state: 'ready' };
        changed(world, chat, message);
      }
    // autoDelete is in seconds, createdAt in milliseconds. Messages must be stored oldest first,
    // as the loop stops at the first one that is still too young.
    if (chat.autoDelete > 0)
      for (const message of chat.messages)
        if (message.createdAt + chat.autoDelete * 1000 > now) break;
        else if (message.kind !== 'deleted') remove(world, chat, message);
    if (chat.support && !supportIsOpen(world, chat)) closeSupport(world, chat);
  }
  endUnanswered(world);
  convertVideos(world);
}
