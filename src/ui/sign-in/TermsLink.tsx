/*
 * Draws a centred link in the accent colour that pushes the terms route, so that going back
 * returns to the screen that showed it.
 */
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { router } from '@/lib/navigation';
import { Press, Txt } from '../kit';
import { useTheme } from '../kit/look/theme';

export function TermsLink({ size = 12.5 }: { size?: number }) {
  const { accent } = useTheme();
  return (
    <Press
      accessibilityRole="link"
      onPress={() => router.push('/terms')}
      style={styles.link}
      hitSlop={6}
    >
      <Txt w="bold" size={size} color={accent} center>
        {t('welcome.readTheTermsWelcome')}
      </Txt>
    </Press>
  );
}

/**
 * At least 32 high, and hitSlop adds 6 above and 6 below: 44 to touch, whatever the text size.
 */
const styles = StyleSheet.create({
  link: { alignSelf: 'center', minHeight: 32, justifyContent: 'center', paddingHorizontal: 12 },
});
