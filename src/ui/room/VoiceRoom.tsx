/*
 * Lays out the voice room's screen and connects the room's state, the host's actions and the
 * chat's scrolling. The visit supplies the meeting on which the host's actions work, and both are
 * handed to the controls at the bottom. Without a chat in the store a notice takes the place of
 * the page; until the server has let the user in, a spinner does. A person chosen on a tile is
 * kept here and passed to the participant sheet.
 */
import { useState } from 'react';
import { ActivityIndicator, ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n';
import { KeyboardAvoidingView } from '@/platform/keyboard';
import type { RoomParticipant } from '@/platform/meeting';
import { OnceSynced } from '../common/OnceSynced';
import { Button, columns, Empty, GrowIn, Header, Screen, useButtonsBelowNotices } from '../kit';
import { useTheme } from '../kit/look/theme';
import { ModeSheet, ParticipantSheet } from './HostSheets';
import { RaisedHands } from './RaisedHands';
import { RoomControls } from './RoomControls';
import { RoomHeader } from './RoomHeader';
import { RoomInput } from './RoomInput';
import { RoomMessages } from './RoomMessages';
import { Tiles } from './Tiles';
import { useChatInView } from './use-chat-in-view';
import { useHostActions } from './use-host-actions';
import { useVoiceRoom } from './use-voice-room';

/**
 * Used both between the page's sections and between the groups of people, so the whole column is
 * spaced evenly.
 */
const GAP = 18;

/** The live audio room of a chat: its stage, its listeners and the chat's messages. */
export function VoiceRoom({ id }: { id: string }) {
  const theme = useTheme();
  // Joining starts from here, before the check for a missing chat: a chat that isn't in the store
  // yet may be fetched during the join.
  const visit = useVoiceRoom(id);
  const host = useHostActions(id, visit.meeting);
  // The person as they were when pressed. The sheet needs the `rtkId` to find their current state,
  // and falls back to this copy. Null means that nobody is chosen.
  const [chosen, setChosen] = useState<RoomParticipant | null>(null);
  const [isChoosingMode, setChoosingMode] = useState(false);
  const measureBar = useButtonsBelowNotices(-useSafeAreaInsets().bottom);
  // The people's height measured below decides how tall the chat's lines are. With a view of 600,
  // a heading of 40 and people of 300 at scale 1, 600 - 40 - 58 - 300 = 202 is left for them. With
  // people of 450 only 52 would be left, less than 66, so the lines get the full 230 and the page
  // scrolls to them.
  const inView = useChatInView();
  const { chat, room, isHost, participants, speaker, meeting } = visit;
  // Hooks must stay above this return, since React needs the same ones in the same order on every
  // render, with or without a chat.
  if (!chat) {
    return (
      <Screen>
        <Header title={t('room.voiceRoomId')} />
        <OnceSynced>
          <Empty icon="alert" title={t('private.unavailableChat')} />
        </OnceSynced>
      </Screen>
    );
  }

  // No room, or a room without a list, counts as nobody banned.
  const banned = room?.banned ?? [];
  // Undefined turns the tiles into plain groups for everybody but the host. The state setter is
  // passed as it is because it stays the same function between renders; a new arrow function here
  // would make the memoised tiles draw again each time.
  const choose = isHost ? setChosen : undefined;
  // Both lists come from the same participants, split by `onStage`, so a person moves from one to
  // the other and is never in both. Only the stage gets `speaker`, so the listeners' rings stay
  // dark.
  return (
    <Screen>
      <RoomHeader chat={chat} onLeave={visit.leave} />
      {visit.isWaiting ? (
        <View style={styles.wait}>
          <ActivityIndicator color={theme.accent} />
        </View>
      ) : (
        <KeyboardAvoidingView behavior="padding" style={styles.body}>
          <ScrollView
            {...inView.pageProps}
            keyboardShouldPersistTaps="handled"
            contentContainerStyle={[columns.text, styles.content]}
          >
            <View
              onLayout={({ nativeEvent: { layout } }) => inView.measured({ people: layout.height })}
              style={styles.people}
            >
              <Tiles
                title="room.speakersId"
                people={participants.filter(({ onStage }) => onStage)}
                speaker={speaker}
                banned={banned}
                onChoose={choose}
              />
              <RaisedHands hands={visit.hands} people={participants} host={host} />
              <Tiles
                title="room.listenersId"
                people={participants.filter(({ onStage }) => !onStage)}
                banned={banned}
                onChoose={choose}
              />
            </View>
            <RoomMessages chatId={id} chat={inView} />
          </ScrollView>
          <View
            onLayout={measureBar}
            style={[styles.bar, { backgroundColor: theme.surface, borderColor: theme.line }]}
          >
            <GrowIn isStill={false} isOpen={visit.isSilenced}>
              <View style={[columns.text, styles.sound]}>
                <Button title={t('room.turnOnSound')} onPress={() => void meeting?.playSound()} />
              </View>
            </GrowIn>
            <RoomInput chat={chat} onFocus={inView.showChat} />
            <RoomControls visit={visit} host={host} chooseMode={() => setChoosingMode(true)} />
          </View>
        </KeyboardAvoidingView>
      )}
      <ModeSheet
        isOpen={isChoosingMode}
        onClose={() => setChoosingMode(false)}
        mode={room?.mode}
        host={host}
      />
      <ParticipantSheet
        // The person's current state. If they have left, the last one known.
        person={participants.find(({ rtkId }) => rtkId === chosen?.rtkId) ?? chosen}
        onClose={() => setChosen(null)}
        banned={banned}
        host={host}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({
  wait: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  body: { flex: 1 },
  content: { flexGrow: 1, padding: 14, gap: GAP },
  people: { gap: GAP },
  /** Above the bottom controls: when it appears late, no button moves away from a finger. */
  sound: { paddingHorizontal: 12, paddingTop: 10 },
  bar: { borderTopWidth: StyleSheet.hairlineWidth },
});
