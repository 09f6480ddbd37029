import { setAudioModeAsync, useAudioPlayer, useAudioPlayerStatus } from 'expo-audio';
import { useMemo } from 'react';

const REPORT_MS = 200;

export interface AudioPlayer {
  play: () => void;
  pause: () => void;
  /** The position is in seconds. */
  seekTo: (seconds: number) => Promise<void>;
}

export interface AudioState {
  playing: boolean;
  /** In seconds. */
  position: number;
  /** In seconds; 0 while unknown. */
  duration: number;
  /** It has just played to its end. */
  ended: boolean;
}

/** A player for a local file, for as long as the caller is on screen. */
export function useAudio(uri: string): { player: AudioPlayer; state: AudioState } {
  // Without it, pausing on an iPhone would silence a recording that starts at that moment.
  const audio = useAudioPlayer(uri, { updateInterval: REPORT_MS, keepAudioSessionActive: true });
  const status = useAudioPlayerStatus(audio);
  const player = useMemo(
    () => ({
      play() {
        // Also plays on a phone in silent mode, since the user asked to hear it.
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
