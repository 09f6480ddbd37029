/*
 * Draws one tab of the bar: a picture with an optional unread count above a title, all inside a
 * single pressable area. The parent decides the tab's width, focus and title shrinking. In return,
 * each title reports the factor it needs under its tab's name, so the parent can settle on one
 * factor for all of them. Only the profile tab reads the user's record from the store.
 */
import { useRouter } from 'expo-router';
import { memo, useCallback } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { commaList, labelled } from '@/i18n/format';
import { useStore } from '@/lib/store';
import { Avatar, Icon, Press, UnreadBadge } from '../kit';
import { useAvatarSize, useInterfaceScale, useTheme } from '../kit/look/theme';
import type { Tab } from './tabs';
import { TabTitle, type TabTitleProps } from './TabTitle';

const AVATAR = 25;
/**
 * Multiplied by the interface scale and rounded up to reserve the title's row: 19 at scale 1, 28
 * at scale 1.5.
 */
const TITLE_LINE = 18.6;
/**
 * Caps both the badge and the spoken label, so 150 unread chats are given as 99 in each.
 */
const MOST_SHOWN = 99;

interface TabItemProps {
  tab: Tab;
  focused: boolean;
  /** Shown on the icon when it is above 0. */
  badge: number;
  /** The tab's share of the bar's width. */
  tabWeight: number;
  shrink: TabTitleProps['shrink'];
  onTitleMeasure: (tab: string, needed: number) => void;
}

export const TabItem = memo(function TabItem(props: TabItemProps) {
  const { tab, focused, badge, tabWeight, shrink, onTitleMeasure } = props;
  const theme = useTheme();
  const router = useRouter();
  const scale = useInterfaceScale();
  // The 4 makes room for the ring's border of 2 on both sides of the avatar. The floor of 32 holds
  // until the avatar grows beyond 28, and applies to the icons too, so that all tabs keep the same
  // height.
  const iconHeight = Math.max(32, useAvatarSize(AVATAR) + 4);
  const { name } = tab;
  const measured = useCallback(
    (needed: number) => onTitleMeasure(name, needed),
    [name, onTitleMeasure],
  );
  // Colours the focused title only. The icon and the ring take the accent in both themes.
  const chosen = theme.dark ? theme.accent : theme.mineLink;
  return (
    <Press
      accessibilityRole="tab"
      accessibilityLabel={commaList([
        tab.title,
        badge > 0 && labelled(t('chat.unreadDivider'), Math.min(badge, MOST_SHOWN)),
      ])}
      aria-selected={focused}
      onPress={() => {
        // Pressing the tab that is already open does nothing.
        if (!focused) router.navigate(`/(tabs)/${tab.name}`);
      }}
      style={[styles.tab, { flex: tabWeight }]}
    >
      <View style={[styles.icon, { minHeight: iconHeight }]}>
        <Picture tab={tab} focused={focused} />
        {badge > 0 && (
          <UnreadBadge compact value={Math.min(badge, MOST_SHOWN)} style={styles.badge} />
        )}
      </View>
      <View style={[styles.title, { minHeight: Math.ceil(TITLE_LINE * scale) }]}>
        <TabTitle color={focused ? chosen : theme.ink2} shrink={shrink} onMeasure={measured}>
          {tab.title}
        </TabTitle>
      </View>
    </Press>
  );
});

/** The user's own picture on the profile tab, once it is known; an icon on the others. */
function Picture({ tab, focused }: Pick<TabItemProps, 'tab' | 'focused'>) {
  const theme = useTheme();
  // Selects null on the other tabs, whatever the record holds, so they fall through to the icon.
  // The profile tab does the same until the record is there.
  const me = useStore((state) => (tab.name === 'profile' ? state.me : null));
  if (!me) {
    return (
      <Icon
        name={tab.icon}
        size={23}
        color={focused ? theme.accent : theme.ink2}
        width={focused ? 2.1 : 1.8}
      />
    );
  }
  return (
    <View style={[styles.ring, { borderColor: focused ? theme.accent : 'transparent' }]}>
      <Avatar uri={me.avatar} name={me.name || '?'} size={AVATAR} seed={me.id} />
    </View>
  );
}

const styles = StyleSheet.create({
  tab: {
    minHeight: 54,
    minWidth: 0,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 28,
  },
  icon: { width: 56, alignItems: 'center', justifyContent: 'center' },
  ring: { borderWidth: 2, borderRadius: 999 },
  badge: { position: 'absolute', top: -2, end: 6 },
  title: { alignSelf: 'stretch', justifyContent: 'center' },
});
