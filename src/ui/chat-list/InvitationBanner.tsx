/*
 * Shows a banner that leads to the invitations while there are any. The count starts from the
 * stored value and is replaced by the server's answer, which is stored in turn. The banner grows
 * in or out as the count moves above or back to 0.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { getToken } from '@/lib/api';
import { ask } from '@/lib/ask';
import { kvGet, kvSet } from '@/lib/db';
import { router } from '@/lib/navigation';
import { useStore } from '@/lib/store';
import { afterPaint } from '@/lib/store/session/after-paint';
import { GrowIn, Icon, Press, Txt, useScreenFocus } from '../kit';
import { radius, useTheme } from '../kit/look/theme';

const COUNT_KEY = 'inviteCount';

/**
 * Fetched when the screen gains focus, when the connection returns and when an invitation arrives.
 * The last count is stored, so that the banner shows at once after the next start.
 */
function useInvitationCount(): number {
  // Read once, on mount. Without a stored count it is 0, and the banner stays closed until an
  // answer comes.
  const [count, setCount] = useState(() => kvGet<number>(COUNT_KEY) ?? 0);
  const isFocused = useScreenFocus();
  const authed = useStore((state) => state.authed); // the tabs mount before the sign-in
  // The effect never reads it; as a dependency, it makes the effect run again when it changes.
  const tick = useStore(({ inviteTick }) => inviteTick);
  const isOnline = useStore(({ online }) => online);
  useEffect(() => {
    // All three must hold before a request is made. Each is a dependency too, so the fetch happens
    // as soon as the last one turns true.
    if (!isFocused || !authed || !isOnline) return undefined;
    let isWanted = true;
    const callOff = afterPaint(() => {
      if (getToken() === null) return; // a sign-out has begun; `authed` changes later
      ask('GET /me/invites').then(
        ({ invites }) => {
          // `callOff` stops a request that hasn't started, but one already under way still
          // answers. This check keeps such a late answer from changing either the banner or the
          // stored count.
          if (!isWanted) return;
          setCount(invites.length);
          kvSet(COUNT_KEY, invites.length);
        },
        () => undefined, // the last known count stays
      );
    });
    // Runs before each new fetch as well as on unmount, so the answer to an earlier request can't
    // overwrite that of a later one.
    return () => {
      isWanted = false;
      callOff();
    };
  }, [isFocused, authed, tick, isOnline]);
  return count;
}

export function InvitationBanner() {
  const theme = useTheme();
  const invites = useInvitationCount();
  const ink = theme.dark ? theme.accent : theme.mineLink;
  return (
    <GrowIn isOpen={invites > 0}>
      <View style={[styles.place, { backgroundColor: theme.surface }]}>
        <Press
          onPress={() => router.push('/invites')}
          style={[styles.banner, { backgroundColor: theme.accentSoft }]}
        >
          <Icon name="users" size={20} color={ink} />
          <Txt w="bold" size={14.5} color={ink} style={styles.text}>
            {invites === 1
              ? t('chats.youreInvitedToACommunityChats')
              : t('chats.youHaveCommunityInvitesChats', { invites })}
          </Txt>
          <Icon name="next" size={18} color={ink} />
        </Press>
      </View>
    </GrowIn>
  );
}

const styles = StyleSheet.create({
  place: { paddingHorizontal: 12, paddingVertical: 6 },
  banner: {
    minHeight: 46,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    borderRadius: radius.m,
    paddingHorizontal: 12,
    paddingVertical: 8,
  },
  text: { flex: 1, minWidth: 0 },
});
