import { setAudioModeAsync, useAudioPlayer, useAudioPlayerStatus } from 'expo-audio';
import { useMemo } from 'react';

const REPORT_MS = 200;

export interface AudioPlayer {
  play: () => void;
  pause: () => void;
  /** To a place in seconds. */
  seekTo: (seconds: number) => Promise<void>;
}

export interface AudioState {
  playing: boolean;
  /** In seconds. */
  position: number;
  /** In seconds; 0 while it isn't known. */
  duration: number;
  /** It has just played to its end. */
  ended: boolean;
}

/** A player for a local file, for as long as the caller is on screen. */
export function useAudio(uri: string): { player: AudioPlayer; state: AudioState } {
  // Otherwise an iPhone would silence a recording that begins as this pauses.
  const audio = useAudioPlayer(uri, { updateInterval: REPORT_MS, keepAudioSessionActive: true });
  const status = useAudioPlayerStatus(audio);
  const player = useMemo(
    () => ({
      play() {
        // A phone that is switched to silent still plays what its owner asked to hear.
        setAudioModeAsync({ playsInSilentMode: true }).catch(() => undefined);
        audio.play();
      },
      pause: () => audio.pause(),
      seekTo: (seconds: number) => audio.seekTo(seconds),
    }),
    [audio],
  );
  return {
    player,
    state: {
      playing: status.playing,
      position: status.currentTime || 0,
      duration: status.duration || 0,
      ended: status.didJustFinish,
    },
  };
}
