import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useMemo } from 'react';
import { dropMediaFocus, takeMediaFocus } from '@/lib/media-focus';
import { useAudio } from '@/platform/audio-player';

/** Reported positions stop a little before the end. */
const NEARLY = 0.1;

/** How far a sound is, in seconds. */
export interface Played {
  playing: boolean;
  pos: number;
  /** 0 until it is known. */
  total: number;
}

export interface VoicePlayerProps {
  ref: Ref<{ toggle: () => void }>;
  /** A local file. */
  uri: string;
  autoPlay: boolean;
  onChange: (played: Played) => void;
}

/** Plays the sound and draws nothing, so that the message's view stays and keeps the focus. */
export function VoicePlayer({ ref, uri, autoPlay, onChange }: VoicePlayerProps) {
  const { player, state } = useAudio(uri);
  const { playing, position, ended, duration: total } = state;
  const focus = useMemo(() => ({ pause: () => player.pause() }), [player]);

  useEffect(() => {
    if (autoPlay && takeMediaFocus(focus)) player.play();
    return () => dropMediaFocus(focus);
  }, [autoPlay, focus, player]);
  useEffect(() => {
    if (playing) takeMediaFocus(focus);
  }, [playing, focus]);

  const pos = ended ? 0 : position;
  const tell = useEffectEvent(onChange);
  useEffect(() => tell({ playing, pos, total }), [playing, pos, total]);

  const toggle = async () => {
    if (playing) return player.pause();
    const isOver = ended || (total > 0 && position >= total - NEARLY);
    if (isOver) await player.seekTo(0);
    if (takeMediaFocus(focus)) player.play();
  };
  useImperativeHandle(ref, () => ({ toggle: () => void toggle() }));
  return null;
}
