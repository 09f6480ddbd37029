/*
 * Keeps the state of one voice message and connects its view to a player. The first tap on the
 * button loads the file; once that is ready, a player is mounted and later taps only toggle it.
 * The player reports its position back through `played`, which the view shows.
 */
import { useEffect, useRef, useState } from 'react';
import { isLatestMediaRequest, newMediaRequest, pauseAllMedia } from '@/lib/media-focus';
import { loadVoiceFile, type VoiceFile } from '@/lib/voice-file';
import { type Played, VoicePlayer } from './VoicePlayer';
import { VoiceView } from './VoiceView';

export interface VoiceMediaProps {
  uri: string;
  protectedContent: boolean;
  /** Levels from 0 to 1. */
  waveform?: readonly number[] | null;
  /** In seconds. */
  dur?: number | null;
  mine: boolean;
}

/**
 * The file's address exists only in 'ready', so a player can't be mounted without one.
 */
type Phase =
  | { kind: 'idle' | 'loading' | 'failed' }
  | { kind: 'ready'; uri: string; autoPlay: boolean };

/** The body of a voice message. Its file is fetched when it is first played. */
export function VoiceMedia({ uri, protectedContent, waveform, dur, mine }: VoiceMediaProps) {
  const [phase, setPhase] = useState<Phase>({ kind: 'idle' });
  const [played, setPlayed] = useState<Played>({ playing: false, pos: 0, total: 0 });
  const player = useRef<{ toggle: () => void }>(null);
  const isShown = useRef(true);
  // Owned by this component, which releases it when another file replaces it or on unmounting.
  const held = useRef<VoiceFile>(undefined);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
      held.current?.release();
    };
  }, []);

  const load = async () => {
    if (phase.kind === 'loading') return;
    pauseAllMedia();
    // Taken before the wait: if other media is requested during loading, the ticket is no longer
    // the latest, and the file becomes ready without starting to play.
    const ticket = newMediaRequest();
    setPhase({ kind: 'loading' });
    try {
      const file = await loadVoiceFile(uri, protectedContent);
      // The cleanup has already run by now, so nothing else would release this file.
      if (!isShown.current) return file.release();
      held.current?.release();
      held.current = file;
      setPhase({ kind: 'ready', uri: file.uri, autoPlay: isLatestMediaRequest(ticket) });
    } catch {
      if (isShown.current) setPhase({ kind: 'failed' });
    }
  };

  // After a failure this is false, so the next tap loads again.
  const isReady = phase.kind === 'ready';
  return (
    <>
      {isReady && (
        <VoicePlayer ref={player} uri={phase.uri} autoPlay={phase.autoPlay} onChange={setPlayed} />
      )}
      <VoiceView
        waveform={waveform}
        mine={mine}
        loading={phase.kind === 'loading'}
        failed={phase.kind === 'failed'}
        playing={played.playing}
        pos={played.pos}
        total={played.total > 0 ? played.total : (dur ?? 0)}
        onToggle={() => (isReady ? player.current?.toggle() : void load())}
      />
    </>
  );
}
