/*
 * Forwards a message through the rendered sheet, with the real store and a local server behind it.
 * The setup gives bob three chats and enters the lobby, whose last message is the one forwarded.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { type LocalServer, startServer } from '../../../server';
import { lastNotice } from '../notices';
import { appStore, enterChat } from '../whole-app';

let server: LocalServer;
beforeAll(async () => {
  server = await startServer();
  for (const id of ['lobby', 'family', 'friends']) server.chat(id, { title: id });
  // Family is written to after friends, so it stands above friends in the sheet.
  for (const id of ['friends', 'family', 'lobby']) server.write(id, 'ann', 'hello');
  for (const id of ['lobby', 'family', 'friends']) server.join(id, 'bob');
  await enterChat(server, 'bob', 'lobby');
});
afterAll(async () => {
  await act(() => appStore().logout('ended'));
  await server.close();
});

test('the list of chats keeps its order while it is open, and a lost answer counts as forwarded', async () => {
  const { ForwardSheet } =
    require('@/ui/forwarding/ForwardSheet') as typeof import('@/ui/forwarding/ForwardSheet');
  const { msgs } = appStore().useStore.getState();
  const onClose = jest.fn();
  render(<ForwardSheet m={msgs['lobby']!.at(-1)!} fromId="lobby" onClose={onClose} />);
  // Each title equals its id, and only the two targets begin with f, which leaves out the sheet's
  // other buttons.
  const names = () =>
    screen.getAllByRole('button', { name: /^f/ }).map((row) => row.props.accessibilityLabel);
  await screen.findByRole('button', { name: 'friends' });
  expect(names()).toEqual(['family', 'friends']);

  const latest = () => appStore().useStore.getState().chats['friends']!.last_text;
  act(() => void server.write('friends', 'ann', 'news'));
  // The order proves something only once the store has the news, which would put friends first in
  // a newly opened list.
  await waitFor(() => expect(latest()).toBe('news'));
  expect(names()).toEqual(['family', 'friends']);

  // The server forwards the message, but the app never hears of it. The single new 'hello' at the
  // end shows that it wasn't sent twice.
  server.loseAnswer('POST /chats/:id/forward');
  fireEvent.press(screen.getByRole('button', { name: 'friends' }));
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  await waitFor(() => expect(lastNotice()?.kind).toBe('ok'));
  expect(server.textsIn('friends')).toEqual(['hello', 'news', 'hello']);
});
