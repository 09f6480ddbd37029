/*
 * Draws a small piece of chat with one received and one sent message. Corners and wallpaper come
 * from the saved preferences and colours from the theme, while `SampleBubble` reads the text size
 * itself. It needs no props, because it follows the preferences that the controls around it write.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { usePrefs } from '@/lib/prefs';
import { legible, Txt } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { Wallpaper } from '../../message/Wallpaper';
import { SampleBubble } from '../SampleBubble';

/**
 * Keeps a long sample from filling the panel, so that it stays visible which side a bubble belongs
 * to.
 */
const WIDEST = '84%';

/** Two messages as they would look in a chat. */
export function ChatPreview() {
  const theme = useTheme();
  const borderRadius = usePrefs((prefs) => prefs.corner);
  // The selector returns the comparison and not the name of the wallpaper, as nothing else here
  // depends on it.
  const hasPicture = usePrefs((prefs) => prefs.wallpaper === 'doodle');
  return (
    <View style={[styles.panel, { backgroundColor: theme.bg, borderColor: theme.line }]}>
      {hasPicture && <Wallpaper />}
      <SampleBubble
        text={t('settings.goodMorningHowsTheMarketTodayChat')}
        style={{ backgroundColor: theme.theirs, borderRadius, maxWidth: WIDEST }}
      >
        <Txt w="bold" size={13} color={legible(theme.accent, theme.theirs)} textFlow="content">
          {t('settings.sampleSenderChat')}
        </Txt>
      </SampleBubble>
      <SampleBubble
        mine
        text={t('settings.goldHasGoneUpSinceThisMorningChat')}
        ink={theme.mineInk}
        style={{ backgroundColor: theme.mine, borderRadius, maxWidth: WIDEST }}
      />
    </View>
  );
}

/**
 * `overflow: 'hidden'` cuts the wallpaper off at the panel's edges.
 */
const styles = StyleSheet.create({
  panel: {
    minHeight: 150,
    justifyContent: 'center',
    gap: 8,
    padding: 12,
    overflow: 'hidden',
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
});
