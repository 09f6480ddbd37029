/*
 * Loads what is needed to play a lesson and then shows the player behind the gate for its chat.
 * Capture protection is requested before the load, so it covers the waiting and error screens too.
 */
import { t } from '@/i18n';
import { Header, Screen, ScreenAwaited, useCaptureProtection, useLoad } from '../../kit';
import { ProtectionGate } from '../../message/ProtectionGate';
import { Player } from './Player';
import { startOf } from './stream';
import { loadPlay } from './use-play-session';

interface LessonPlayerProps {
  lid: string;
  /** The second to start at. Without it, the place where the user stopped. */
  at?: string;
}

export function LessonPlayer({ lid, at }: LessonPlayerProps) {
  useCaptureProtection(true);
  const { loaded, reload } = useLoad(lid, () => loadPlay(lid), { stays: true });
  if (loaded.kind !== 'ready') {
    return (
      <Screen>
        <Header title={t('course.lesson.lesson')} />
        <ScreenAwaited loaded={loaded} retry={reload} />
      </Screen>
    );
  }
  // From here on the load is complete, so `Player` can take its first record as given.
  const play = loaded.value;
  return (
    <ProtectionGate chatId={play.lesson.chat_id} video>
      <Player play={play} startAt={startOf(at, play.position ?? undefined)} />
    </ProtectionGate>
  );
}
