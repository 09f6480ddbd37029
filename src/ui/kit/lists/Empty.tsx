import type { ReactElement } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon } from '../look/Icon';
import type { IconName } from '../look/Pictogram';
import { useTheme } from '../look/theme';
import { Txt } from '../text/Txt';

export interface EmptyProps {
  icon: IconName;
  title: string;
  sub?: string;
  /** What the user can do about it, as a rule a button. */
  action?: ReactElement | null;
}

/** Shown in place of missing content. */
export function Empty({ icon, title, sub, action }: EmptyProps) {
  const theme = useTheme();
  return (
    <View style={styles.empty}>
      <View style={[styles.tile, { backgroundColor: theme.accentSoft }]}>
        <Icon name={icon} size={30} color={theme.accent} />
      </View>
      <Txt w="bold" size={18} center style={styles.text}>
        {title}
      </Txt>
      {sub ? (
        <Txt dim={2} center style={styles.text}>
          {sub}
        </Txt>
      ) : null}
      {action ? <View style={styles.action}>{action}</View> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  empty: { alignItems: 'center', gap: 10, padding: 28 },
  /** Breaks a long address, which would stick out at both sides. */
  text: { maxWidth: '100%' },
  action: { alignItems: 'center', marginTop: 8 },
  tile: { width: 64, height: 64, borderRadius: 18, alignItems: 'center', justifyContent: 'center' },
});
