/*
 * Shows a bar with the time left until a support chat closes, worded differently for a coach. A
 * timer renews the clock value in state, and the remaining time is worked out from it at each
 * render.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { countLabel } from '@/i18n/format';
import type { SupportRecord } from '@/lib/records';
import { useTheme } from '@/ui/theme';
import { Icon, Txt } from '../../kit';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
/**
 * The text can lag behind the clock by about this long.
 */
const REPEAT_MS = 30_000;

/** Rounded up, so that a chat never closes earlier than it says. */
const timeLeft = (left: number): string =>
  left > HOUR
    ? countLabel(Math.ceil(left / HOUR), 'hour')
    : countLabel(Math.max(1, Math.ceil(left / MINUTE)), 'minute');

/** Says how long a private chat with the team stays open. */
export function SupportConversation({ support }: { support: SupportRecord }) {
  const theme = useTheme();
  // Date.now is passed as a function, so React calls it for the first render only.
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), REPEAT_MS);
    return () => clearInterval(timer);
  }, []);
  // With 61 minutes left this gives 2 hours, with exactly 60 it gives 60 minutes. Once the closing
  // time has passed, it stays at 1 minute.
  const time = timeLeft(support.closes_at - now);
  return (
    <View style={[styles.bar, { backgroundColor: theme.accentSoft }]}>
      <Icon name="clock" size={20} color={theme.accent} />
      <Txt size={13.5} style={styles.text}>
        {support.role === 'coach'
          ? t('private.supportClosesInCoach', { time })
          : t('private.supportClosesIn', { time })}
      </Txt>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    marginHorizontal: 8,
    borderRadius: 14,
    paddingHorizontal: 12,
    paddingVertical: 6,
  },
  text: { flex: 1 },
});
