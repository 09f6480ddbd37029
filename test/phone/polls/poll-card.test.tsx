/*
 * Votes in polls as Bob, with the real store and a local server behind the card. One server and
 * one sign-in serve the whole file; each test writes its own poll through `show` and then compares
 * the card with the votes the server has stored. Ann's votes are made directly on the server and
 * reach the card as updates.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { type LocalServer, startServer } from '../../../server';
import { newPoll } from '../../../server/api/poll';
import type { Poll } from '../../../server/world';
import { said } from '../notices';
import { appStore, enterChat } from '../whole-app';

const VOTE = 'POST /chats/:id/messages/:seq/vote';

let server: LocalServer;
beforeAll(async () => {
  server = await startServer();
  server.join('lobby', 'ann', { role: 'owner' });
  server.join('lobby', 'bob');
  await enterChat(server, 'bob', 'lobby');
});
// Runs after each test, so a mistake noted by the server fails the test that caused it.
afterEach(() => expect(server.mistakes).toEqual([]));
afterAll(async () => {
  // The app logs out before the server closes, so it isn't left talking to a closed server.
  await act(() => appStore().logout('ended'));
  await server.close();
});

/** Writes a poll, and shows it as the store has it. */
async function show(options: string[], more: Partial<Poll> = {}) {
  const { PollCard } = require('@/ui/polls/PollCard') as typeof import('@/ui/polls/PollCard');
  const { seq, id } = server.write('lobby', 'ann', 'What next?', {
    kind: 'poll',
    poll: newPoll(options, more),
  });
  // Reads the message from the store on every change, so votes arriving later redraw the card. It
  // draws nothing until the message has come in.
  const Card = () => {
    const m = appStore().useStore(({ msgs }) => msgs['lobby']?.find((one) => one.id === id));
    return m ? <PollCard chatId="lobby" m={m} mine={false} isCopy={false} /> : null;
  };
  render(<Card />);
  await screen.findByText('What next?');
  return seq;
}

/**
 * Spreads the votes into pairs of account and chosen option numbers, such as ['u_bob', [0]] for
 * the first option.
 */
const votesOf = (seq: number) => [...server.message('lobby', seq).poll!.votes];
const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));
const sent = () => server.seen(VOTE).length;

test('two quick taps send one vote, and votes of others update the results', async () => {
  const seq = await show(['Gold', 'Oil']);
  // The server's record covers the whole file, so the test counts from here.
  const before = sent();
  press('Gold');
  // Pressed before the first vote is answered; this one must be ignored.
  press('Oil');
  await screen.findByText(/100%/);
  expect(votesOf(seq)).toEqual([['u_bob', [0]]]);
  expect(sent() - before).toBe(1);

  // One vote for each option puts both at 50%. Having voted, Bob can't switch to Oil: the press
  // below sends nothing.
  act(() => server.vote('lobby', seq, 'ann', [1]));
  await waitFor(() => expect(screen.getAllByText(/50%/)).toHaveLength(2));
  expect(screen.getByRole('button', { name: 'Gold, 50%' })).toBeSelected();
  press('Oil, 50%');
  expect(sent() - before).toBe(1);
});

test('several choices are sent together, and stay selected when the vote fails', async () => {
  const seq = await show(['Gold', 'Oil', 'Wheat'], { multiple: true });
  const tick = (name: string) => fireEvent.press(screen.getByRole('checkbox', { name }));
  expect(screen.getByRole('button', { name: 'Vote' })).toBeDisabled();
  tick('Gold');
  tick('Oil');
  tick('Wheat');
  // The second press on Oil takes it out again, which leaves options 0 and 2.
  tick('Oil');
  server.refuse(VOTE, 409, 'poll_closed');
  press('Vote');
  await waitFor(() => expect(said()).toBe('This poll has ended'));
  expect(screen.getByRole('checkbox', { name: 'Gold' })).toBeChecked();
  press('Vote');
  await screen.findByText(/View voters/);
  expect(votesOf(seq)).toEqual([['u_bob', [0, 2]]]);
});

test('a vote that came too late isn’t shown as counted', async () => {
  const seq = await show(['Gold', 'Oil']);
  // Closes the poll on the server without telling the app, so the card still accepts a press.
  server.message('lobby', seq).poll!.closed = true;
  press('Gold');
  await waitFor(() => expect(said()).toBe('This poll has ended'));
  await waitFor(() => expect(screen.getByRole('button', { name: 'Gold' })).not.toBeSelected());
  act(() => server.vote('lobby', seq, 'ann', [1]));
  // Gold at 0% after Ann's vote shows that Bob's refused vote isn't counted on the card either.
  expect(await screen.findByRole('button', { name: 'Gold, 0%' })).not.toBeSelected();
  expect(votesOf(seq)).toEqual([['u_ann', [1]]]);
});

test('a vote counts when its answer was lost', async () => {
  const seq = await show(['Gold', 'Oil'], { quiz: true, correct: 0 });
  // The server stores the vote but its answer never arrives, so the app has to find out that it
  // counted.
  server.loseAnswer(VOTE);
  press('Gold');
  await screen.findByText(/100%/);
  await waitFor(() => expect(said()).toBe('It went through after all'));
  expect(votesOf(seq)).toEqual([['u_bob', [0]]]);
});
