/*
 * Answers a request for a lesson's card with a poster and a duration, provided that a message of
 * the chat carries that lesson. The poster's key is kept per world, so later requests for the same
 * lesson reuse the stored file.
 */
import { entered } from '../access';
import { landscape } from '../lively/drawing';
import { refuse, route } from '../router';
import { type Chat, inWorld, type World } from '../world';
import { storeFile } from './media';

const postersOf = inWorld(() => new Map<string, string>());

/** Drawn when a lesson is first asked about. */
function posterOf(world: World, chat: Chat, lesson: string): string {
  const known = postersOf(world);
  // Drawing is put off: storing the file keeps the function, and bytesOf runs it at the first
  // read.
  const bytes = () => landscape(lesson.length, 640, 400);
  const file = { type: 'image/png', bytes, chat: chat.id, owner: '' };
  const key = known.get(lesson) ?? storeFile(world, file).key;
  known.set(lesson, key);
  return key;
}

export const lessonRoutes = [
  route('GET', '/chats/:id/lessons/:lesson/card', {}, ({ world, me, at }) => {
    const { chat } = entered(world, at.id, me);
    const { lesson } = at;
    const isKnown = chat.messages.some(({ media }) => media?.lesson_id === lesson);
    if (!isKnown) refuse(404, 'lesson_not_found');
    return {
      poster_url: world.picture(posterOf(world, chat, lesson)),
      duration: 300 + ((lesson.length * 97) % 900),
    };
  }),
];
