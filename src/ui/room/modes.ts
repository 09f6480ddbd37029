import type { TextKey } from '@/i18n';
import type { VoiceRoomRecord } from '@/lib/records';
import type { IconName } from '../kit';

export type RoomMode = NonNullable<VoiceRoomRecord['mode']>;

/** Who may speak, in the order in which the host sees the choices. */
export const MODES: readonly { mode: RoomMode; title: TextKey; icon: IconName }[] = [
  { mode: 'host_only', title: 'room.onlyTheAdminCanSpeak', icon: 'mic' },
  { mode: 'raise_hand', title: 'room.raiseYourHandToSpeakId', icon: 'hand' },
  { mode: 'open', title: 'room.everyoneCanSpeakId', icon: 'users' },
];

export const modeTitle = (mode: RoomMode | undefined): TextKey | undefined =>
  MODES.find((one) => one.mode === mode)?.title;
