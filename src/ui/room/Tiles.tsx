/*
 * Draws a titled, counted group of participants as wrapping tiles, which become buttons when a
 * choice handler is passed in. The list works out whether each person is speaking or blocked and
 * hands this down as booleans, so a memoised tile can skip drawing while its own props stay the
 * same. The tile then picks at most one pill, builds a single spoken label for the whole card and
 * wraps the avatar in a ring whose opacity follows the speaking flag.
 */
import { memo, type ReactNode, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { formatNumber, t, type TextKey } from '@/i18n';
import { commaList } from '@/i18n/format';
import { localizeDisplayName } from '@/i18n/server';
import type { RoomParticipant } from '@/platform/meeting';
import { Avatar, CALM, Icon, Pill, Press, Txt, underWhite } from '../kit';
import { useInterfaceScale, useTheme } from '../kit/look/theme';
import { Heading } from './Heading';

const AVATAR = 60;
const RING = 3;

interface TilesProps {
  /** Ends with an opening bracket, which the number follows. */
  title: TextKey;
  /**
   * The heading counts this list, so the caller filters it first.
   */
  people: readonly RoomParticipant[];
  /** The id of the last speaker. */
  speaker?: string | null;
  /**
   * Holds `uid` values, not `rtkId`. Only people off the stage are marked from it: a banned person
   * who is still on the stage gets no blocked pill.
   */
  banned: readonly string[];
  /** Set for the host, who chooses a person to act on. */
  onChoose?: (person: RoomParticipant) => void;
}

/** The people on the stage, or the listeners. */
export const Tiles = ({ title, people, speaker, banned, onChoose }: TilesProps) => (
  <View style={styles.part}>
    <Heading>{`${t(title)}${formatNumber(people.length)})`}</Heading>
    <View style={styles.tiles}>
      {people.map((person) => (
        <Tile
          key={person.rtkId}
          person={person}
          isSpeaking={!person.muted && (speaker === person.rtkId || speaker === person.uid)}
          isBlocked={!person.onStage && banned.includes(person.uid)}
          onChoose={onChoose}
        />
      ))}
    </View>
  </View>
);

interface TileProps {
  person: RoomParticipant;
  isSpeaking: boolean;
  isBlocked: boolean;
  onChoose: TilesProps['onChoose'];
}

const Tile = memo(function Tile({ person, isSpeaking, isBlocked, onChoose }: TileProps) {
  const theme = useTheme();
  // 84 at a scale of 1 and 105 at 1.25, before the `maxWidth` of the tile style limits it.
  const width = 84 * useInterfaceScale();
  const { host, onStage, muted, uid } = person;
  const name = localizeDisplayName(person.name);
  // The host comes first, so a host who is also blocked shows only the host's pill.
  const pill = host ? t('room.instructorId') : isBlocked ? t('room.blockedId') : null;
  // The microphone badge has no text, so the label puts it in words, under the same condition as
  // the badge.
  const label = commaList([name, pill, onStage && muted && t('call.microphoneMutedCall')]);
  const content = (
    <>
      <View>
        <SpeakingRing isOn={isSpeaking}>
          <Avatar name={name} seed={uid} size={AVATAR} />
        </SpeakingRing>
        {onStage && muted && (
          <View
            style={[
              styles.badge,
              { backgroundColor: underWhite(theme, theme.danger), borderColor: theme.bg },
            ]}
          >
            <Icon name="micOff" size={13} color="#fff" />
          </View>
        )}
      </View>
      <Txt size={13} center numberOfLines={2} style={styles.name}>
        {name}
      </Txt>
      {pill !== null && (
        <Pill text={pill} color={isBlocked ? theme.danger : undefined} bg={theme.surface} />
      )}
    </>
  );
  // The host's own tile stays plain even when choosing is possible, so the host can't be picked
  // for an action.
  if (!onChoose || host) {
    return (
      <View accessible role="group" aria-label={label} style={[styles.tile, { width }]}>
        {content}
      </View>
    );
  }
  return (
    <Press
      accessibilityLabel={label}
      onPress={() => onChoose(person)}
      style={[styles.tile, { width }]}
    >
      {content}
    </Press>
  );
});

/**
 * The ring is always laid out and only its opacity changes, so the avatar doesn't move when
 * somebody starts to speak.
 */
function SpeakingRing({ isOn, children }: { isOn: boolean; children: ReactNode }) {
  const theme = useTheme();
  const strength = useSharedValue(0);
  // The timing starts from the current strength: if the flag flips back halfway, the ring fades
  // from there without a jump.
  useEffect(() => {
    strength.set(withTiming(isOn ? 1 : 0, CALM));
  }, [isOn, strength]);
  const lit = useAnimatedStyle(() => ({ opacity: strength.get() }));
  return (
    <View style={styles.ringed}>
      <Animated.View style={[styles.ring, { borderColor: theme.accent }, lit]} />
      {children}
    </View>
  );
}

/**
 * `ringed` pads by 3 + 2 = 5, which leaves a gap of 2 between the ring and the avatar.
 */
const styles = StyleSheet.create({
  part: { gap: 10 },
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
  /** Fits three in a row on a small phone, with the largest text too. */
  tile: {
    maxWidth: '32%',
    alignItems: 'center',
    gap: 4,
    paddingVertical: 6,
    borderRadius: 12,
  },
  name: { width: '100%' },
  ringed: { padding: RING + 2 },
  ring: { ...StyleSheet.absoluteFill, borderWidth: RING, borderRadius: 100 },
  badge: {
    position: 'absolute',
    bottom: 0,
    end: 0,
    width: 26,
    height: 26,
    borderRadius: 13,
    borderWidth: 2,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
