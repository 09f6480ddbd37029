/*
 * Tests leaving a community and starting or joining a voice room, from the open chat to the server
 * and back. A test sets up the chat and the user's role on the server, opens the chat in the whole
 * app and goes through the dialogs. It then compares three things: the address, the app's own list
 * of chats, and the server's state. The server is shared, so each test uses a chat of its own.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { AppState } from 'react-native';
import { openChatScreen } from '@/lib/navigation';
import { serverForAll } from '../../local-server';
import { address, appStore, openApp, signIn, signOut } from '../whole-app';

AppState.currentState = 'active';

const server = serverForAll();
afterEach(signOut);

const press = async (name: string) => fireEvent.press(await screen.findByRole('button', { name }));
const chats = () => appStore().useStore.getState().chats;

async function openChat(name: string, chatId: string) {
  openApp(server);
  await signIn(server, name);
  // The chat must have arrived in the store before its screen is opened.
  await waitFor(() => expect(chats()).toHaveProperty(chatId));
  act(() => openChatScreen(chatId));
  await waitFor(() => expect(address()).toBe(`/chat/${chatId}`));
}

/**
 * Leaving takes three presses: the menu, its entry, and the button of the dialog that asks again.
 */
async function leave() {
  await press('More options');
  fireEvent.press(await screen.findByText('Leave community'));
  await press('Leave');
}

test('leaving a community returns to the chat list, without it', async () => {
  server.chat('chess', { kind: 'community', title: 'Chess' });
  server.join('chess', 'bob');
  await openChat('bob', 'chess');
  // The refusal is for the first attempt. It must leave the user in the chat, and the second
  // attempt then goes through.
  server.refuse('POST /chats/:id/leave', 403, 'owner_cannot_leave');
  await leave();
  await screen.findByText(/owner/);
  expect(address()).toBe('/chat/chess');

  await leave();
  await waitFor(() => expect(address()).toBe('/chats'));
  expect(server.chat('chess').members.has('u_bob')).toBe(false);
  expect(chats()).not.toHaveProperty('chess');
});

test('leaving works even if an earlier call whose answer was lost has already done it', async () => {
  server.chat('checkers', { kind: 'community' });
  server.join('checkers', 'bob');
  await openChat('bob', 'checkers');
  const held = server.hold('POST /chats/:id/leave');
  await leave();
  await held.arrived;
  // The membership ends while the request is held, so the app's own attempt comes to an end for
  // someone who is no longer a member. The result must look the same as an ordinary leave.
  server.chat('checkers').members.delete('u_bob');
  held.release();
  await waitFor(() => expect(address()).toBe('/chats'));
  expect(chats()).not.toHaveProperty('checkers');
});

test('only the owner can start a voice room, members can join it', async () => {
  server.join('choir', 'ann', { role: 'owner' });
  server.join('choir', 'dan');
  await openChat('dan', 'choir');
  const { confirmVoiceRoom } = require('@/ui/chat/actions') as typeof import('@/ui/chat/actions');
  // Opens the question to start or to join a room, and answers it with the button of the given
  // name.
  const talk = async (isStart: boolean, answer: string) => {
    act(() => void confirmVoiceRoom(chats().choir!, isStart, () => true));
    await screen.findByRole('button', { name: 'Cancel' });
    // A dialog that follows another at once takes no answer before it can have been read.
    await waitFor(() => {
      // The press is repeated with each try until the dialog is gone. The last match is the one in
      // the dialog, which comes after the chat's own button.
      fireEvent.press(screen.getAllByRole('button', { name: answer }).at(-1)!); // the chat may offer it too
      expect(screen.queryByRole('button', { name: 'Cancel' })).toBeNull();
    });
  };
  // As a plain member dan may ask to start a room, but gets a refusal and stays in the chat.
  await talk(true, 'Start call');
  await screen.findByText('Only the group owner or an instructor can start a voice room.');
  expect(address()).toBe('/chat/choir');

  server.chat('choir', { room: { live: true, mode: 'open', banned: [] } });
  await talk(false, 'Join');
  await waitFor(() => expect(address()).toBe('/room/choir'));
  // The one request is the refused start from above. Joining a live room must not add another.
  expect(server.seen('POST /chats/:id/room/start')).toHaveLength(1);

  // The room is taken away again, so that a live room at the end can only come from the start dan
  // makes as owner.
  server.chat('choir', { room: null });
  server.join('choir', 'dan', { role: 'owner' });
  await talk(true, 'Start call');
  await waitFor(() => expect(server.chat('choir').room?.live).toBe(true));
});
