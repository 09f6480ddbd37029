import { holdUpLine, leaveLine, takePlace, turnAt } from '@/lib/store/delivery/delivery-line';

test('a picture tried again goes before a later one that is up already; a text passes both', async () => {
  const served: string[] = [];
  const later = takePlace('lobby', 2, true);
  await turnAt('upload', later);
  const earlier = takePlace('lobby', 1, true);
  const text = takePlace('lobby', 3, false);
  const all = [
    turnAt('post', later).then(() => served.push('later picture')),
    turnAt('post', text).then(() => served.push('text')),
    turnAt('upload', earlier).then(() => turnAt('post', earlier)),
  ];
  await all[1];
  leaveLine(text);
  await all[2];
  served.push('earlier picture');
  leaveLine(earlier);
  await all[0];
  leaveLine(later);
  expect(served).toEqual(['text', 'earlier picture', 'later picture']);
});

test('a failed upload sends away the files behind it, in its own chat only', async () => {
  const [failed, file, elsewhere] = [
    takePlace('lobby', 1, true),
    takePlace('lobby', 2, true),
    takePlace('garden', 3, true),
  ];
  await turnAt('upload', failed);
  const waiting = turnAt('upload', file);
  holdUpLine(failed, new Error('no connection'));
  await expect(waiting).rejects.toThrow('no connection');
  await turnAt('upload', elsewhere);
  leaveLine(elsewhere);
});
