import { ActivityIndicator, type GestureResponderEvent, StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { labelled } from '@/i18n/format';
import { IconButton } from '../kit';
import { useTheme } from '../kit/look/theme';

interface MoreButtonProps {
  /** The entry's id. It lets the focus return to the button. */
  of: string;
  name: string;
  /** A change of the entry is being saved. */
  isBusy: boolean;
  onPress: (event: GestureResponderEvent) => void;
}

/** Opens the actions for an entry of a list. */
export function MoreButton({ of, name, isBusy, onPress }: MoreButtonProps) {
  const theme = useTheme();
  return (
    <View>
      <IconButton
        id={`about-${of}`}
        icon="more"
        label={labelled(t('common.moreOptions'), name)}
        color={isBusy ? 'transparent' : theme.ink3}
        disabled={isBusy}
        onPress={onPress}
      />
      {isBusy && <ActivityIndicator color={theme.accent} style={styles.busy} />}
    </View>
  );
}

const styles = StyleSheet.create({ busy: { ...StyleSheet.absoluteFill, pointerEvents: 'none' } });
