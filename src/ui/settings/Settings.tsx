/*
 * Builds the settings tab: the user's name as its header, then groups of rows, a sign-out row and
 * the app version. The builders in `./entries` give the rows as plain data, and `ScreensSection`
 * draws them and pushes the right screen on a tap. The store decides which academies are listed,
 * and `usePlatformStaff` whether the administration group exists. Signing out goes through
 * `askToSignOut`, which looks for unsent messages before it shows its question.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { withAt } from '@/i18n/text';
import { BRAND } from '@/lib/brand';
import { usePlatformStaff } from '@/lib/features';
import { router } from '@/lib/navigation';
import { useStore } from '@/lib/store';
import { appVersion } from '@/platform/updates';
import { Avatar, Icon, Later, Press, Row, Section, Txt } from '../kit';
import { useTheme } from '../kit/look/theme';
import { HeadedTab } from '../tabs/HeadedTab';
import { askToSignOut } from './ask-to-sign-out';
import {
  academyEntry,
  administrationEntries,
  helpEntries,
  useAccountEntries,
  useOwnEntries,
} from './entries';
import { ScreensSection } from './ScreensSection';

/** The settings tab. It leads to all settings, and to the user's academies, earnings and such. */
export function Settings() {
  // With no academies the mapped list is empty, and `ScreensSection` then returns null, so the
  // title disappears together with the rows.
  const academies = useStore((state) => state.myAcademies);
  // While this is falsy, `administrationEntries` isn't called at all.
  const isPlatformAdmin = usePlatformStaff();
  return (
    <HeadedTab
      head={
        <View accessibilityRole="header" aria-level={1}>
          <OwnName />
        </View>
      }
    >
      <ScreensSection entries={useAccountEntries()} />
      <ScreensSection entries={useOwnEntries()} />
      <Later>
        <ScreensSection
          title={t('settings.myAcademiesSettings')}
          entries={academies.map(academyEntry)}
        />
        {isPlatformAdmin && (
          <ScreensSection
            title={t('settings.kelvorAdministrationSettings')}
            entries={administrationEntries()}
          />
        )}
        <ScreensSection title={t('settings.helpSettings')} entries={helpEntries()} />
        <Section>
          <Row
            danger
            chevron={false}
            icon="logout"
            title={t('settings.signOutSettings')}
            onPress={() => void askToSignOut()}
          />
        </Section>
        <Txt size={12.5} dim={3} center style={styles.version}>
          {`${BRAND.name} ${appVersion()}`}
        </Txt>
      </Later>
    </HeadedTab>
  );
}

/** The user's name, which opens their profile. */
function OwnName() {
  const theme = useTheme();
  // The account can still be undefined here, so each use below has to cope with that. The avatar
  // then gets '?' as its name, and an empty name has the same result.
  const me = useStore((state) => state.me);
  // Falsy parts are dropped before joining, so the dot stands only between two known parts. With
  // an email alone, the line is just that email, without a separator.
  const names = [withAt(me?.username), me?.email].filter(Boolean).join(' · ');
  return (
    <Press haptic={false} onPress={() => router.navigate('/(tabs)/profile')} style={styles.head}>
      <Avatar uri={me?.avatar} name={me?.name || '?'} seed={me?.id} size={62} />
      <View style={styles.names}>
        <Txt w="bold" size={19} color={theme.barInk} numberOfLines={1}>
          {me?.name}
        </Txt>
        <Txt size={13} color={theme.barInk2} numberOfLines={1}>
          {names}
        </Txt>
      </View>
      <Icon name="next" size={18} color={theme.barInk2} />
    </Press>
  );
}

/**
 * In `names`, `flex: 1` with `minWidth: 0` gives the texts the room between the avatar and the
 * arrow, and lets them shrink, so that a long name is cut to one line rather than pushing the
 * arrow out.
 */
const styles = StyleSheet.create({
  head: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingHorizontal: 16,
    paddingVertical: 18,
  },
  names: { flex: 1, minWidth: 0, gap: 2 },
  version: { marginTop: 18 },
});
