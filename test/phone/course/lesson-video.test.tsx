/*
 * Tests the native lesson video against a simulated player, whose status and events the tests
 * drive by hand. The component has to wait for readyToPlay before it jumps to the start place or
 * plays, and must tell that first time from later ones, after buffering or a change of quality.
 * Samples and errors are collected in variables that both tests share and nothing clears, so the
 * first test must leave them empty.
 */
import { act, render } from '@testing-library/react-native';
import { createRef } from 'react';
import { AppState } from 'react-native';
import {
  type LessonVideoControl,
  NativeLessonVideo,
  type PlaybackSample,
} from '@/platform/lesson-video';

/** The phone's video player, as far as a lesson uses it. */
class MockPlayer {
  status = 'loading';
  currentTime = 0;
  duration = 180;
  playing = false;
  shown: string[] = [];
  availableVideoTracks = [720, 360].map((height) => ({ url: `${height}.m3u8`, size: { height } }));
  listeners = new Set<[string, (event: object) => void]>();

  addListener(name: string, listener: (event: object) => void) {
    const entry: [string, typeof listener] = [name, listener];
    this.listeners.add(entry);
    return { remove: () => this.listeners.delete(entry) };
  }
  tell(name: string, event: object = {}) {
    // Goes over a copy, so listeners may come or go during the event. act finishes the React
    // updates before the test looks.
    act(() => [...this.listeners].forEach(([one, listener]) => one === name && listener(event)));
  }
  becomes(status: string) {
    this.status = status;
    this.tell('statusChange', { status });
  }
  seekBy(seconds: number) {
    this.currentTime += seconds;
  }
  play() {
    this.playing = true;
  }
  pause() {
    this.playing = false;
  }
  async replaceAsync({ uri }: { uri: string }) {
    this.shown.push(uri);
    // A new source starts over at 0 and paused, so the component itself has to bring back the
    // place and the playing.
    Object.assign(this, { currentTime: 0, playing: false, status: 'loading' });
  }
}
let mockPlayer: MockPlayer;
jest.mock('expo-video', () => ({ useVideoPlayer: () => mockPlayer, VideoView: () => null }));

const samples: PlaybackSample[] = [];
const failed = jest.fn();
const lead = createRef<LessonVideoControl>();
const lesson = (quality: number | 'auto') => (
  <NativeLessonVideo
    ref={lead}
    uri="index.m3u8"
    contentType="hls"
    startAt={72}
    autoplay
    quality={quality}
    onSample={(sample) => samples.push(sample)}
    onError={failed}
  />
);

beforeEach(() => {
  AppState.currentState = 'active';
  mockPlayer = new MockPlayer();
});

test('a lesson that is left before its video is ready doesn’t start playing', () => {
  render(lesson('auto'));
  // The pause comes before readyToPlay and must outlast it: the start place is still set, but
  // autoplay no longer applies.
  lead.current!.pause();
  mockPlayer.becomes('readyToPlay');
  expect(mockPlayer).toMatchObject({ currentTime: 72, playing: false });
});

test('a lesson starts at its stored place, and keeps its place in another quality', () => {
  const { rerender } = render(lesson('auto'));
  mockPlayer.tell('timeUpdate', { currentTime: 0 });
  expect(samples).toEqual([]); // not yet at the start of the lesson
  mockPlayer.becomes('readyToPlay');
  expect(mockPlayer).toMatchObject({ currentTime: 72, playing: true });

  mockPlayer.currentTime = 80;
  mockPlayer.becomes('readyToPlay'); // after buffering
  expect(mockPlayer.currentTime).toBe(80);
  mockPlayer.tell('timeUpdate', { currentTime: 80 });
  expect(samples).toEqual([{ position: 80, duration: 180, playing: true, done: false }]);

  // No track has a height of 480, and of 720 and 360 the lower is taken. auto goes back to
  // index.m3u8, and the place stays at 80 through both changes instead of returning to 72.
  rerender(lesson(480));
  mockPlayer.becomes('readyToPlay');
  rerender(lesson('auto'));
  mockPlayer.becomes('readyToPlay');
  expect(mockPlayer.shown).toEqual(['360.m3u8', 'index.m3u8']);
  expect(mockPlayer).toMatchObject({ currentTime: 80, playing: true });

  mockPlayer.playing = false;
  mockPlayer.tell('playToEnd');
  expect(samples.at(-1)).toMatchObject({ playing: false, done: true });
  mockPlayer.becomes('error');
  expect(failed).toHaveBeenCalledTimes(1);
});
