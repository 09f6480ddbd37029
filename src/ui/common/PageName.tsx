import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { Icon, Txt } from '../kit';
import { useTheme } from '../kit/look/theme';

interface PageNameProps {
  name: string;
  /** The platform has verified it. */
  isVerified: boolean;
  /** The header above it has no title. */
  isOnly?: boolean;
}

/** The name at the top of a page about a community, a company or an academy. */
export function PageName({ name, isVerified, isOnly }: PageNameProps) {
  const theme = useTheme();
  return (
    <View style={styles.name}>
      <Txt
        w="bold"
        size={21}
        center
        numberOfLines={4}
        accessibilityRole="header"
        aria-level={isOnly ? 1 : 2}
        style={styles.text}
      >
        {name}
      </Txt>
      {isVerified && (
        <View
          accessible
          accessibilityRole="image"
          accessibilityLabel={t('verify.verifiedAccountIndex')}
        >
          <Icon name="verified" size={20} color={theme.accent} />
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  name: { flexDirection: 'row', alignItems: 'center', gap: 6, marginTop: 4, maxWidth: '100%' },
  text: { flexShrink: 1, minWidth: 0 }, // a name of one long word is broken
});
