/*
 * Shows the host a card with one entry for each raised hand, with buttons to allow or refuse, and
 * speaks newly raised hands. The list comes from the parent and isn't edited here: a button calls
 * `host`, and the entry goes once `hands` no longer contains it. Speech and card use the same
 * heading, so the spoken count matches the visible one.
 */
import { useEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { formatNumber, t } from '@/i18n';
import { commaList, labelled } from '@/i18n/format';
import { localizeDisplayName } from '@/i18n/server';
import { announce } from '@/platform/announce';
import type { RoomParticipant, StageRequest } from '@/platform/meeting';
import { Avatar, Button, ButtonPair, FocusArea, GrowIn, Txt } from '../kit';
import { radius, useTheme } from '../kit/look/theme';
import { Heading } from './Heading';
import type { HostActions } from './use-host-actions';

interface RaisedHandsProps {
  /**
   * A request's `userId` identifies its entry, and is the id given to `host` for both decisions.
   */
  hands: readonly StageRequest[];
  /** Everybody in the room. Gives each avatar the same colour as elsewhere in the room. */
  people: readonly RoomParticipant[];
  host: HostActions;
}

/**
 * The closing bracket is added in code, after the localized count.
 */
const headingOf = (hands: readonly StageRequest[]) =>
  `${t('room.handsRaisedId')}${formatNumber(hands.length)})`;

/** Makes the host's screen reader say each raised hand once. */
function useSpokenHands(hands: readonly StageRequest[]) {
  // Starts empty, so hands that are already up when the component mounts are announced too.
  const known = useRef<readonly string[]>([]);
  useEffect(() => {
    // With "a" known and "a" and "b" raised, just "b" is named, though the heading counts 2.
    const raised = hands.filter(({ userId }) => !known.current.includes(userId));
    // Replaces the known ids instead of adding to them, so someone who lowers a hand and raises it
    // again is announced again. It has to follow the filter, which needs the previous ids.
    known.current = hands.map(({ userId }) => userId);
    const names = raised.map(({ displayName }) => localizeDisplayName(displayName));
    // Lowered hands change the list but leave no new names, and nothing is said.
    if (names.length > 0) announce(labelled(headingOf(hands), commaList(names)));
  }, [hands]);
}

/** The people who want to speak, for the host to decide. */
export function RaisedHands(props: RaisedHandsProps) {
  // Called outside the card, so its memory of known hands doesn't depend on whether `GrowIn` keeps
  // the card mounted.
  useSpokenHands(props.hands);
  return (
    <FocusArea>
      <GrowIn isOpen={props.hands.length > 0}>
        <HandsCard {...props} />
      </GrowIn>
    </FocusArea>
  );
}

function HandsCard({ hands, people, host }: RaisedHandsProps) {
  const theme = useTheme();
  return (
    <View style={[styles.card, { backgroundColor: theme.surface, borderColor: theme.accent }]}>
      <Heading>{headingOf(hands)}</Heading>
      {hands.map(({ userId, displayName }) => {
        const name = localizeDisplayName(displayName);
        // The request's `userId` is compared with `rtkId`, not with `uid`. If the person isn't in
        // `people`, the request's own id still gives a steady seed.
        const seed = people.find(({ rtkId }) => rtkId === userId)?.uid ?? userId;
        return (
          <View key={userId} style={styles.hand}>
            <View style={styles.person}>
              <Avatar name={name} seed={seed} size={36} />
              <Txt w="bold" numberOfLines={2} style={styles.name}>
                {name}
              </Txt>
            </View>
            <ButtonPair>
              <Button
                small
                title={t('room.allowToSpeakId')}
                about={name}
                onPress={() => host.letSpeak(userId)}
              />
              <Button
                small
                kind="secondary"
                title={t('settings.noSettings')}
                about={name}
                onPress={() => host.refuse(userId)}
              />
            </ButtonPair>
          </View>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { borderRadius: radius.l, borderWidth: 1, padding: 12, gap: 10 },
  hand: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  person: { flexGrow: 1, flexBasis: 130, flexDirection: 'row', alignItems: 'center', gap: 10 },
  name: { flex: 1, minWidth: 0 },
});
