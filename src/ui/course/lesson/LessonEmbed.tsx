import { type Ref, useMemo } from 'react';
import { appId, type EmbedControl, EmbedFrame } from '@/platform/embed-frame';
import type { PlaybackSample } from '@/platform/lesson-video';
import { type Embed, embedPage } from './embed-page';

interface LessonEmbedProps extends Embed {
  ref?: Ref<EmbedControl>;
  onSample: (sample: PlaybackSample) => void;
  onError: () => void;
}

/** What the provider's player says; null for anything else. */
export function readMessage(text: string): PlaybackSample | 'error' | null {
  let message: Record<string, unknown> | null;
  try {
    message = JSON.parse(text) as Record<string, unknown> | null;
  } catch {
    return null;
  }
  if (message?.error === true) return 'error';
  const { position, duration, playing, done } = message ?? {};
  if (!Number.isFinite(position) || !Number.isFinite(duration)) return null;
  return {
    position: position as number,
    duration: duration as number,
    playing: playing === true,
    done: done === true,
  };
}

/** A lesson that lies at YouTube or Vimeo, in their own player. */
export function LessonEmbed(props: LessonEmbedProps) {
  const { ref, provider, id, hash, startAt, onSample, onError } = props;
  const page = useMemo(
    () => embedPage({ provider, id, hash, startAt }, appId),
    [provider, id, hash, startAt],
  );
  const hear = (text: string) => {
    const said = readMessage(text);
    if (said === 'error') onError();
    else if (said) onSample(said);
  };
  return <EmbedFrame ref={ref} page={page} onMessage={hear} onError={onError} />;
}
