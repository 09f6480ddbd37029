/*
 * Offers two bottom sheets for a host: one picks the room's speaking mode, the other acts on a
 * single participant. Neither keeps state: the parent passes in what is open, the current mode and
 * the banned list, and each choice goes out through `host`. Every choice closes its sheet first
 * and then acts, so the sheet doesn't wait for the result.
 */
import { t } from '@/i18n';
import { localizeDisplayName } from '@/i18n/server';
import type { RoomParticipant } from '@/platform/meeting';
import { Sheet, SheetItem, Txt } from '../kit';
import { MODES, type RoomMode } from './modes';
import type { HostActions } from './use-host-actions';

const Title = ({ children }: { children: string }) => (
  <Txt
    w="bold"
    size={17}
    accessibilityRole="header"
    style={{ paddingHorizontal: 20, paddingVertical: 8 }}
  >
    {children}
  </Txt>
);

interface ModeSheetProps {
  isOpen: boolean;
  onClose: () => void;
  /**
   * While undefined, it matches no entry of `MODES`, so no item gets the check mark.
   */
  mode: RoomMode | undefined;
  host: HostActions;
}

/** Lets the host choose who may speak. */
export const ModeSheet = ({ isOpen, onClose, mode, host }: ModeSheetProps) => (
  <Sheet open={isOpen} onClose={onClose} accessibilityLabel={t('room.whoCanSpeakId')}>
    <Title>{t('room.whoCanSpeakId')}</Title>
    {MODES.map((one) => (
      <SheetItem
        key={one.mode}
        icon={one.mode === mode ? 'check' : one.icon}
        title={t(one.title)}
        isChosen={one.mode === mode}
        onPress={() => {
          onClose();
          host.setMode(one.mode);
        }}
      />
    ))}
  </Sheet>
);

interface ParticipantSheetProps {
  /**
   * Null closes the sheet, so there is no separate open flag.
   */
  person: RoomParticipant | null;
  onClose: () => void;
  /**
   * Holds `uid` values. Blocking goes by `uid`, whereas the stage actions go by `rtkId`; the two
   * must not be swapped.
   */
  banned: readonly string[];
  host: HostActions;
}

/** The host's actions for a person in the room. */
export function ParticipantSheet({ person, onClose, banned, host }: ParticipantSheetProps) {
  // The sheet is rendered even with nobody chosen, so the name has to cope with null.
  const name = localizeDisplayName(person?.name ?? '');
  // Returns a handler rather than running anything, so it can be called while rendering. The
  // `person` used by `act` is the one from that render, so closing the sheet first doesn't take it
  // away.
  const closing = (act: () => void) => () => {
    onClose();
    act();
  };
  return (
    <Sheet open={person !== null} onClose={onClose} accessibilityLabel={name}>
      {person && (
        <>
          <Title>{name}</Title>
          {person.onStage ? (
            <SheetItem
              icon="micOff"
              title={t('room.muteMicrophone')}
              onPress={closing(() => host.takeOffStage(person.rtkId))}
            />
          ) : (
            <SheetItem
              icon="mic"
              title={t('room.allowToSpeak')}
              onPress={closing(() => host.letSpeak(person.rtkId))}
            />
          )}
          {banned.includes(person.uid) ? (
            <SheetItem
              icon="check"
              title={t('room.unblockMicrophoneId')}
              onPress={closing(() => host.blockMicrophone(person.uid, false))}
            />
          ) : (
            <SheetItem
              danger
              icon="block"
              title={t('room.blockMicrophoneId')}
              onPress={closing(() => host.blockMicrophone(person.uid, true))}
            />
          )}
        </>
      )}
    </Sheet>
  );
}
