/*
 * Draws the title and a search field whose text belongs to the parent. While there is text, a
 * clear button appears, and stepping back or pressing Escape clears the text first. Each of them
 * reports an empty string through `onChange`.
 */
import { useRef } from 'react';
import { StyleSheet, type TextInput, View } from 'react-native';
import { t } from '@/i18n';
import { columns, Header, Icon, Input, Press, useEscape, useStepBack } from '../kit';
import { useTheme } from '../kit/look/theme';

interface ExploreHeaderProps {
  text: string;
  onChange: (text: string) => void;
}

/** The title, with the search field below it. */
export function ExploreHeader({ text, onChange }: ExploreHeaderProps) {
  const theme = useTheme();
  const field = useRef<TextInput>(null);
  // Compares the raw text, so even a single space shows the clear button.
  const hasText = text !== '';
  // Active only while there is text. Stepping back clears it without calling for the focus, unlike
  // `beginAnew`.
  useStepBack(hasText, () => onChange(''));
  // Used by the button and by Escape: the focus returns to the field, so the user can type the
  // next search at once.
  const beginAnew = () => {
    onChange('');
    field.current?.focus();
  };
  useEscape(hasText, beginAnew);
  return (
    <View style={{ backgroundColor: theme.bar }}>
      <View style={columns.text}>
        <Header title={t('_layout.exploreLayout')} back={false} />
      </View>
      <View style={[columns.text, styles.search]}>
        <View>
          <Input
            ref={field}
            value={text}
            onChangeText={onChange}
            placeholder={t('brand.searchExplore')}
            inputMode="search"
            returnKeyType="search"
            autoCorrect={false}
            autoCapitalize="none"
            style={[{ backgroundColor: theme.surface2 }, hasText && styles.shorter]}
          />
          {hasText && (
            <Press accessibilityLabel={t('chat.clearId')} onPress={beginAnew} style={styles.end}>
              <View style={[styles.badge, { backgroundColor: theme.line }]}>
                <Icon name="close" size={14} color={theme.ink2} />
              </View>
            </Press>
          )}
        </View>
      </View>
    </View>
  );
}

/**
 * `shorter` leaves 48 at the end of the field, which is the clear button's width of 46 plus its
 * offset of 2, so long text does not run beneath it.
 */
const styles = StyleSheet.create({
  search: { paddingHorizontal: 12, paddingBottom: 12 },
  shorter: { paddingEnd: 48 },
  end: {
    position: 'absolute',
    end: 2,
    top: 0,
    bottom: 0,
    width: 46,
    alignItems: 'center',
    justifyContent: 'center',
  },
  badge: {
    width: 24,
    height: 24,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
