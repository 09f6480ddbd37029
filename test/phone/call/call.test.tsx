/*
 * Runs the whole app against a local server to see how a call and voice rooms share the one user.
 * The tests set up chats and live rooms on the server, sign bob in, move him between screens, and
 * compare what the screens show with who the server counts as present. The microphone is a mock
 * whose closing can be observed. A test ends by leaving its room, so that no one stays in a
 * meeting.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { WebSocket } from 'ws';
import { peopleIn, ticketFor } from '../../../server/meetings';
import { serverForAll } from '../../local-server';
import { appStore, goTo, openApp, screens, signIn, signOut } from '../whole-app';

const mockMicrophone = { sample: () => ({ decibels: -90 }), close: jest.fn(async () => {}) };
jest.mock('@/platform/recorder', () => ({ openMicrophone: async () => mockMicrophone }));

const server = serverForAll();
afterEach(signOut);

const press = async (name: string) =>
  fireEvent.press(await screen.findByRole('button', { name, disabled: false }));

test('a call rings over a voice room, and returns to it afterwards', async () => {
  server.chat('dm', { kind: 'dm', title: 'Ann' });
  server.join('dm', 'ann');
  server.join('dm', 'bob');
  server.join('lobby', 'bob');
  // A room's meeting is named after the chat and its start, which is why the people in this one
  // are looked up under "lobby 1" below.
  server.chat('lobby', {
    room: { live: true, mode: 'open', banned: [] },
    roomStartedAt: 1,
  });
  openApp(server);
  await signIn(server, 'bob');
  goTo('/room/lobby');
  await screen.findByText('Listeners (1)');
  await press('Raise hand');

  // The ring reaches bob over his open socket, so ringing any earlier could be lost.
  await waitFor(() => expect(server.world.hub.isOpen('u_bob')).toBe(true));
  const { id } = server.ring('dm', 'ann');
  // Ann has no app here: a bare socket with a ticket for the meeting makes her present, and
  // closing it later ends the call.
  const ann = new WebSocket(
    ticketFor(server.world, { meeting: id, account: 'u_ann', isHost: false }),
  );
  await press('Answer');
  // A running clock below ten seconds shows that the call is connected.
  await screen.findByText(/^0:0\d$/);
  await press('Microphone muted');
  await waitFor(() =>
    expect(peopleIn(server.world, id)).toContainEqual(
      expect.objectContaining({ uid: 'u_bob', muted: false }),
    ),
  );

  ann.close();
  await screen.findByText('Call ended');
  expect(mockMicrophone.close).toHaveBeenCalled();
  await waitFor(() => expect(screens().at(-1)).toBe('room/[id]'));
  // The button offers to lower the hand, so the hand raised before the call is still up after it.
  await screen.findByRole('button', { name: 'Lower hand' });
  await press('Leave');
  await waitFor(() => expect(screens()).not.toContain('room/[id]'));
  await waitFor(() => expect(peopleIn(server.world, 'lobby 1')).toEqual([]));
});

test('entering a second voice room leaves the first', async () => {
  for (const id of ['choir', 'chess']) {
    server.join(id, 'bob');
    server.chat(id, { room: { live: true, mode: 'open', banned: [] }, roomStartedAt: 1 });
  }
  const isIn = (id: string) => peopleIn(server.world, `${id} 1`).length === 1;
  openApp(server);
  await signIn(server, 'bob');
  goTo('/room/choir');
  await waitFor(() => expect(isIn('choir')).toBe(true));
  goTo('/chat/chess');
  await waitFor(() => expect(screens().at(-1)).toBe('chat/[id]'));
  // Opening a chat on top of the room doesn't leave the room; only entering the other one does.
  expect(isIn('choir')).toBe(true);
  goTo('/room/chess');
  // Both values are read in one try, so they must hold together: out of the first room and in the
  // second.
  await waitFor(() => expect([isIn('choir'), isIn('chess')]).toEqual([false, true]));
  expect(screens().filter((name) => name === 'room/[id]')).toHaveLength(1);
  const { realtimeHold } = appStore();
  expect(realtimeHold).toEqual({ call: false, room: true });
  await press('Leave');
  await waitFor(() => expect(screens().at(-1)).toBe('chat/[id]'));
  // The same object as above is read again, so the store has to change it in place.
  expect(realtimeHold.room).toBe(false);
});
