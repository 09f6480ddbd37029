/*
 * A broad check that pages open from their links and show a text of their own, in one session of
 * the whole app. The server's chats and people are prepared first; then ann signs in, and a loop
 * visits one link after another.
 */
import { screen, waitFor } from '@testing-library/react-native';
import { serverForAll } from '../../local-server';
import { address, goTo, openApp, signIn, signOut } from '../whole-app';

const server = serverForAll();
afterEach(signOut);

test('pages for joining, people and codes render on phones', async () => {
  server.join('lobby', 'ann');
  server.join('lobby', 'bob');
  server.user('bob', { bio: 'Long walks.' });
  // The second question is also the name of a property that every object has.
  const joinForm = { questions: ['Why?', 'constructor'], rules: 'Be kind.', review: true };
  server.chat('quiz', { joinForm, about: 'Questions.' });
  server.chat('paid', { accessMode: 'subscribers' });
  openApp(server);
  await waitFor(() => expect(address()).toBe('/welcome'));
  await signIn(server, 'ann');
  await waitFor(() => expect(address()).toBe('/chats'));

  // The last two differ only in their host: a code is offered for the app's own links, and any
  // other address is called invalid.
  for (const [link, text] of [
    [`/i/${server.invite('quiz')}`, 'Questions.'],
    ['/join/quiz', 'Be kind.'],
    ['/join/paid', 'Your subscription is being activated'],
    ['/user/u_bob?chatId=lobby', 'Messages in this group'],
    ['/qr?url=https://kelvor.example/c/quiz', 'Copy link'],
    ['/qr?url=https://elsewhere.example/c/quiz', 'Invalid link'],
  ] as const) {
    goTo(link);
    await screen.findByText(text);
  }
});
