/*
 * Plays a lesson from YouTube or Vimeo in a frame and turns the page's text messages into the same
 * samples and errors that `Player` handles for its native video.
 */
import { type Ref, useMemo } from 'react';
import { appId, type EmbedControl, EmbedFrame } from '@/platform/embed-frame';
import type { PlaybackSample } from '@/platform/lesson-video';
import { type Embed, embedPage, readMessage } from './embed-page';

interface LessonEmbedProps extends Embed {
  ref?: Ref<EmbedControl>;
  onSample: (sample: PlaybackSample) => void;
  onError: () => void;
}

/** A lesson's video at YouTube or Vimeo, in their player. */
export function LessonEmbed(props: LessonEmbedProps) {
  const { ref, provider, id, hash, startAt, onSample, onError } = props;
  // Memoized so that a new render with other callbacks doesn't build the page again.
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
