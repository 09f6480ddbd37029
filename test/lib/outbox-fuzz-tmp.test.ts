/*
 * Sends texts and pictures from one phone while connections drop, answers get lost and the app
 * restarts, all in an order drawn from the seed. Afterwards the faults are lifted, and the server
 * must hold each message exactly once. RUNS and FROM choose the seeds. Bob's messages start with t
 * or f and ann's with a, which is how the checks tell them apart.
 */
import { startServer } from '../../server';
import { type App, eventually, keptFiles, picked, quiet, restart, signIn } from './writing-phone';

const POST = 'POST /chats/:id/messages';
const UPLOAD = 'POST /media';
const seeds = Array.from({ length: Number(process.env.RUNS ?? 15) }, (_, i) => i + Number(process.env.FROM ?? 1));

test.each(seeds)('seed %i', async (seed) => {
  let x = seed * 7919;
  // Gives a number from 0 to n - 1. The mask keeps the state from going negative, and the lowest
  // eight bits are dropped because they repeat after a few steps in such a generator. A seed
  // repeats the choices, but not the exact timing of the network.
  const random = (n: number) => ((x = (x * 1103515245 + 12345) & 0x7fffffff) >> 8) % n;
  const server = await startServer();
  server.join('lobby', 'ann', { role: 'owner' });
  server.join('lobby', 'bob');
  server.write('lobby', 'ann', 'welcome');
  let app: App = await signIn(server, 'bob', 'lobby');
  const texts: string[] = [];
  const files: string[] = [];
  const log: string[] = [];
  for (let step = 0; step < 30; step += 1) {
    const what = random(13);
    log.push(String(what));
    if (what < 4) {
      // The number of the step makes each text unique, so a lost or doubled message shows up when
      // the lists are compared.
      texts.push(`t${step}`);
      app.sendText('lobby', `t${step}`);
    } else if (what === 4) {
      files.push(`f${step}`);
      await app.sendImage('lobby', picked(`f${step}.jpg`, '900x600'), 900, 600, `f${step}`);
    } else if (what === 5) server.disconnect();
    else if (what === 6) server.reconnect();
    else if (what === 7) server.loseAnswer(POST);
    else if (what === 8) server.refuse(random(2) ? POST : UPLOAD, 500, 'server_error');
    else if (what === 9) server.answerPage(random(2) ? POST : UPLOAD);
    else if (what === 10) {
      await quiet();
      app = await restart(app, server);
      void app.openChat('lobby');
    } else if (what === 11) void app.sync(true);
    else server.write('lobby', 'ann', `a${step}`);
    await new Promise((done) => setImmediate(done));
    if (random(2)) await new Promise((done) => setTimeout(done, random(20)));
  }
  // Faults that no request has met yet would otherwise still strike while the outbox is being
  // emptied.
  server.reconnect();
  server.liftFaults();
  const mine = () => server.textsIn('lobby').filter((text) => /^[tf]/.test(text));
  try {
    await eventually(() => {
      void app.flushOutbox();
      expect(app.outboxAll()).toEqual([]);
    });
    expect([...mine()].sort()).toEqual([...texts, ...files].sort());
    // Texts and pictures are each compared in their own order, as a picture may be overtaken by a
    // text sent after it.
    const order = (of: string[]) => mine().filter((text) => of.includes(text));
    if (process.env.ORDER) {
    expect(order(texts)).toEqual(texts);
    expect(order(files)).toEqual(files);
    }
    await app.openLatest('lobby');
    await eventually(() => {
      const shown = app.useStore.getState().msgs['lobby']!.map(({ text }) => text);
      // The phone may show only the latest messages, so they are compared with an equally long end
      // of the server's list. If it shows none, slice(-0) gives the whole list, and the check
      // passes only if nothing was sent.
      expect(shown.filter((text) => /^[tf]/.test(text))).toEqual(mine().slice(-shown.filter((text) => /^[tf]/.test(text)).length));
    });
  } catch (error) {
    // The numbers of the steps drawn, to see what led to the failure.
    console.log(log.join(' '));
    throw error;
  } finally {
    await app.logout('ended');
    await server.close();
  }
  expect(server.mistakes).toEqual([]);
  // Checked after logging out, when no copy of a picture may be left on the phone.
  expect(keptFiles()).toEqual([]);
});
