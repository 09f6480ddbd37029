/*
 * Shows a pressable bar at the bottom of the screen when a newer app version is known, and opens
 * that version's address when pressed; without a version it takes no space.
 */
import { Linking, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n';
import { commaList } from '@/i18n/format';
import { useUpdate } from '@/lib/shell/app-update';
import { Icon, Press, Txt, underWhite } from '../kit';
import { useTheme } from '../kit/look/theme';

export function UpdateBanner() {
  const theme = useTheme();
  // Added to both the minimum height and the lower padding, so the background reaches the screen's
  // edge while the texts stay above the inset. An inset of 34 gives a height of at least 86 and a
  // padding of 50.
  const { bottom } = useSafeAreaInsets();
  const { version, url, size_mb } = useUpdate();
  if (version === null) return null;
  // A size of 0 or less counts as unknown, and the details then carry an empty text in its place.
  const size = size_mb > 0 ? t('_layout.mbLayout', { size_mb }) : '';
  const details = t('_layout.versionLayout', { version, arg2: size });
  return (
    <Press
      onPress={() => void Linking.openURL(url).catch(() => undefined)}
      accessibilityLabel={commaList([t('_layout.updateKelvorLayout'), details])}
      style={[
        styles.banner,
        {
          backgroundColor: underWhite(theme, theme.accent),
          minHeight: 52 + bottom,
          paddingBottom: 16 + bottom,
        },
      ]}
    >
      <Icon name="download" color={theme.accentInk} />
      <View style={styles.texts}>
        <Txt w="bold" color={theme.accentInk}>
          {t('_layout.updateKelvorLayout')}
        </Txt>
        <Txt size={12.5} color={theme.accentInk}>
          {details}
        </Txt>
      </View>
    </Press>
  );
}

const styles = StyleSheet.create({
  banner: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 20,
    paddingTop: 10,
  },
  texts: { flex: 1, minWidth: 0 },
});
