import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { t, type TextKey } from '@/i18n';
import { Button, Empty, goBack, Header, type IconName, SafeScrollView, Screen } from '@/ui/kit';

type Sign = readonly [icon: IconName, title: TextKey];

/** The places that have no screen of their own so far, by their route's name. */
const PLACES: Readonly<Record<string, Sign>> = {
  explore: ['compass', '_layout.exploreLayout'],
  settings: ['settings', '_layout.settingsLayout'],
  profile: ['user', 'tabs.profileLabel'],
  'community/new': ['users', 'chats.newCommunityChats'],
  'settings/folders': ['folder', 'chats.chatFoldersChats'],
  invites: ['users', 'settings.invitationsSettings'],
};
const ELSEWHERE: Sign = ['link', 'tabs.communitiesLabel'];

const TABS = ['explore', 'settings', 'profile'];

interface NotBuiltYetProps {
  /** The route's name, given by the router. */
  segment?: string;
  children?: ReactNode;
}

/** A title and a way back: so that nothing leads nowhere while screens are still missing. */
export function NotBuiltYet({ segment = '', children }: NotBuiltYetProps) {
  const [icon, title] = PLACES[segment] ?? ELSEWHERE;
  const isTab = TABS.includes(segment);
  return (
    <Screen>
      <Header title={t(title)} back={!isTab} />
      <SafeScrollView contentContainerStyle={children === undefined && styles.centred}>
        {children ?? (
          <Empty
            icon={icon}
            title={t(title)}
            action={isTab ? null : <Button title={t('common.back')} onPress={goBack} />}
          />
        )}
      </SafeScrollView>
    </Screen>
  );
}

const styles = StyleSheet.create({ centred: { flexGrow: 1, justifyContent: 'center' } });
