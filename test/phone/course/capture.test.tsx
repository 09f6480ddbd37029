/*
 * Opens one lesson above another and counts the holds on the protection against screenshots, with
 * the real module replaced by a set of keys. Two open lessons must hold two keys: with a shared
 * one, closing the upper lesson would also free the lower one. Each return takes away a single
 * key.
 */
import { waitFor } from '@testing-library/react-native';
import { addLesson } from '../../../server/api/course';
import { serverForAll } from '../../local-server';
import { goBack, goTo, isAt, signOut, visit } from '../whole-app';

const mockHeld = new Set<string>();
jest.mock('@/platform/screen-capture', () => ({
  preventCapture: (key: string) => mockHeld.add(key),
  allowCapture: (key: string) => mockHeld.delete(key),
}));
jest.mock('@/platform/embed-frame', () => ({}));

const server = serverForAll();
afterEach(signOut);

test('a lesson stays protected from screenshots when another one above it closes', async () => {
  server.join('sailing', 'ann');
  const chat = server.chat('sailing', { kind: 'community', course: true });
  for (const id of ['knots', 'sails']) addLesson(server.world, chat, { id, title: id });
  await visit(server, 'ann', '/course/lesson/knots');
  goTo('/course/lesson/sails');
  await waitFor(() => expect(mockHeld.size).toBe(2));
  goBack();
  await isAt('/course/lesson/knots');
  await waitFor(() => expect(mockHeld.size).toBe(1));
  goBack();
  await waitFor(() => expect(mockHeld.size).toBe(0));
});
