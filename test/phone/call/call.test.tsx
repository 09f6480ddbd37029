import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { WebSocket } from 'ws';
import { peopleIn, ticketFor } from '../../../server/meetings';
import { serverForAll } from '../../local-server';
import { openApp, screens, signIn, signOut } from '../whole-app';

const mockMicrophone = { sample: () => ({ decibels: -90 }), close: jest.fn(async () => {}) };
jest.mock('@/platform/recorder', () => ({ openMicrophone: async () => mockMicrophone }));

const server = serverForAll();
afterEach(signOut);

const press = async (name: string) => fireEvent.press(await screen.findByRole('button', { name }));

test('a call rings above a voice room, and leads back to it', async () => {
  server.chat('dm', { kind: 'dm', title: 'Ann' });
  server.join('dm', 'ann');
  server.join('dm', 'bob');
  server.join('lobby', 'bob');
  server.chat('lobby', {
    room: { live: true, mode: 'open', banned: [] },
    roomStartedAt: 1,
  });
  openApp(server);
  await signIn(server, 'bob');
  const { router } = require('@/lib/navigation') as typeof import('@/lib/navigation');
  act(() => router.push('/room/lobby'));
  await screen.findByText('Listeners (1)');
  await press('Raise hand');

  await waitFor(() => expect(server.world.hub.isOpen('u_bob')).toBe(true));
  const { id } = server.ring('dm', 'ann');
  const ann = new WebSocket(
    ticketFor(server.world, { meeting: id, account: 'u_ann', isHost: false }),
  );
  await press('Answer');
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
  await screen.findByRole('button', { name: 'Lower hand' });
  await press('Leave');
  await waitFor(() => expect(screens()).not.toContain('room/[id]'));
  await waitFor(() => expect(peopleIn(server.world, 'lobby 1')).toEqual([]));
});
