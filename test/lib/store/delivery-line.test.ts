/*
 * Checks the order in which messages of a chat are delivered. `takePlace` puts a message into its
 * chat's line by the time of writing, `turnAt` waits for its turn to upload or post, and
 * `leaveLine` lets the next one go. `holdUpLine` passes an error to those waiting to upload.
 */
import {
  holdUpLine,
  leaveLine,
  type Place,
  takePlace,
  turnAt,
} from '@/lib/store/delivery/delivery-line';

const file = { hasFile: true };

test('a retried picture goes before later messages, even before a picture that is already uploaded', async () => {
  const served: string[] = [];
  const later = takePlace('lobby', 2, file);
  await turnAt('upload', later);
  // Takes its place last but was written first, and having waited before it may go ahead of the
  // uploaded picture.
  const earlier = takePlace('lobby', 1, { ...file, hasWaited: true });
  const text = takePlace('lobby', 3);
  const go = async (what: string, place: Place) => {
    await turnAt('post', place);
    served.push(what);
    leaveLine(place);
  };
  await Promise.all([
    go('later picture', later),
    go('text', text),
    turnAt('upload', earlier).then(() => go('earlier picture', earlier)),
  ]);
  expect(served).toEqual(['earlier picture', 'later picture', 'text']);
});

test('a new text passes a picture on its first upload, but no text that waits for the picture', async () => {
  const served: string[] = [];
  const picture = takePlace('lobby', 1, file);
  await turnAt('upload', picture);
  const go = async (what: string, writtenAt: number, hasWaited: boolean) => {
    const place = takePlace('lobby', writtenAt, { hasWaited });
    await turnAt('post', place);
    served.push(what);
    leaveLine(place);
  };
  // Would never finish if the new text had to wait for the picture.
  await go('new', 2, false);
  // The retried text must stay behind the picture, and the newest one may not overtake it.
  const waiting = [go('tried again', 3, true), go('newest', 4, false)];
  await turnAt('post', picture);
  served.push('picture');
  leaveLine(picture);
  await Promise.all(waiting);
  expect(served).toEqual(['new', 'picture', 'tried again', 'newest']);
});

test('a failed upload fails the uploads behind it, in its own chat only', async () => {
  const [failed, next, elsewhere] = [
    takePlace('lobby', 1, file),
    takePlace('lobby', 2, file),
    takePlace('garden', 3, file),
  ];
  await turnAt('upload', failed);
  // Must already be waiting when the upload ahead fails.
  const waiting = turnAt('upload', next);
  holdUpLine(failed, new Error('no connection'));
  await expect(waiting).rejects.toThrow('no connection');
  await turnAt('upload', elsewhere);
  leaveLine(elsewhere);
});
