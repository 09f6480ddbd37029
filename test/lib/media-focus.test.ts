/*
 * Checks the rules by which players share the sound output. A player asks for the focus before it
 * plays, which pauses the previous holder; a lock refuses everyone while something is recorded.
 * Request numbers tell whether a slow download is still wanted when it finishes.
 */
import {
  dropMediaFocus,
  isLatestMediaRequest,
  lockMedia,
  newMediaRequest,
  pauseAllMedia,
  takeMediaFocus,
} from '@/lib/media-focus';

/** A player that plays only if it gets the media focus. */
function player() {
  const self = {
    plays: false,
    // Returns whether the focus was granted, so a refused player stays silent.
    play: () => (self.plays = takeMediaFocus(self)),
    pause: () => {
      self.plays = false;
    },
  };
  return self;
}

test('only one player plays at a time', () => {
  const [song, video] = [player(), player()];
  song.play();
  video.play();
  expect([song.plays, video.plays]).toEqual([false, true]);
  // Asking again while holding the focus must not pause the player itself.
  video.play(); // the platform reports that it plays
  expect(video.plays).toBe(true);
  pauseAllMedia();
  expect(video.plays).toBe(false);
});

test('a player that is gone or fails to pause doesn’t block the next one', () => {
  const gone = { pause: jest.fn() };
  takeMediaFocus(gone);
  dropMediaFocus(gone);
  // The pause fails only later, through its promise, and the next player must get the focus
  // anyway.
  const broken = { pause: () => Promise.reject(new Error('released')) };
  takeMediaFocus(broken);
  const next = player();
  next.play();
  expect(next.plays).toBe(true);
  expect(gone.pause).not.toHaveBeenCalled();
});

test('nothing plays while something is recorded', () => {
  const song = player();
  song.play();
  const [endFirst, endSecond] = [lockMedia(), lockMedia()];
  expect(song.plays).toBe(false);
  song.play();
  endFirst();
  // Ending the same lock twice must count once, or it would also release the second recording's
  // lock.
  endFirst();
  expect(song.play()).toBe(false);
  endSecond();
  expect(song.play()).toBe(true);
});

test('a downloaded voice message plays only if the user has asked for nothing else since', () => {
  const first = newMediaRequest();
  const second = newMediaRequest();
  expect([first, second].map(isLatestMediaRequest)).toEqual([false, true]);
  // Pausing everything also makes the newest request outdated, so its download won't start to
  // play.
  pauseAllMedia(); // a call begins
  expect(isLatestMediaRequest(second)).toBe(false);
});
