import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon, type IconName, ResponsiveRow, Txt } from '../../kit';
import { useTheme } from '../../kit/look/theme';

interface ActionRowProps {
  icon?: IconName;
  title: string;
  sub?: string;
  /** The title can be copied. */
  isSelectable?: boolean;
  /** A button, or the reason why there is none. */
  children: ReactNode;
}

/** A row with a button of its own, which moves below the texts if there is no room beside them. */
export function ActionRow({ icon, title, sub, isSelectable, children }: ActionRowProps) {
  const theme = useTheme();
  return (
    <ResponsiveRow style={[styles.row, { backgroundColor: theme.surface }]}>
      <View style={styles.subject}>
        {icon && <Icon name={icon} color={theme.ink2} />}
        <View style={styles.texts}>
          <Txt size={16} selectable={isSelectable}>
            {title}
          </Txt>
          {sub !== undefined && (
            <Txt size={13} dim={3}>
              {sub}
            </Txt>
          )}
        </View>
      </View>
      <View style={styles.action}>{children}</View>
    </ResponsiveRow>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: 64, paddingHorizontal: 16, paddingVertical: 10 },
  subject: {
    flexGrow: 1,
    flexShrink: 1,
    minWidth: 0,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
  },
  texts: { flex: 1, minWidth: 0 },
  action: { justifyContent: 'center', alignItems: 'flex-start' },
});
