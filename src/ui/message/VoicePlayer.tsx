import { useEffect, useMemo } from 'react';
import { dropMediaFocus, takeMediaFocus } from '@/lib/media-focus';
import { useAudio } from '@/platform/audio-player';
import { VoiceView } from './VoiceView';

/** Reported positions stop a little before the end. */
const NEARLY = 0.1;

export interface VoicePlayerProps {
  /** A local file. */
  uri: string;
  waveform?: readonly number[] | null;
  /** In seconds, as the message says. */
  dur: number;
  mine: boolean;
  autoPlay: boolean;
}

export function VoicePlayer({ uri, waveform, dur, mine, autoPlay }: VoicePlayerProps) {
  const { player, state } = useAudio(uri);
  const { playing, position, ended } = state;
  const focus = useMemo(() => ({ pause: () => player.pause() }), [player]);

  useEffect(() => {
    if (autoPlay && takeMediaFocus(focus)) player.play();
    return () => dropMediaFocus(focus);
  }, [autoPlay, focus, player]);
  useEffect(() => {
    if (playing) takeMediaFocus(focus);
  }, [playing, focus]);

  const toggle = async () => {
    if (playing) return player.pause();
    const isOver = ended || (state.duration > 0 && position >= state.duration - NEARLY);
    if (isOver) await player.seekTo(0);
    if (takeMediaFocus(focus)) player.play();
  };
  return (
    <VoiceView
      waveform={waveform}
      mine={mine}
      playing={playing}
      pos={ended ? 0 : position}
      total={state.duration > 0 ? state.duration : dur}
      onToggle={() => void toggle()}
    />
  );
}
