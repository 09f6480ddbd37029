/*
 * Shows one explore answer as titled sections: companies, a strip of featured communities,
 * communities, academies and people. `Found` draws a section from a list and a function that turns
 * one entry into a row, and draws nothing for an empty list, so no title stands alone. The rows go
 * through `FoundRow`. A press hands the whole record to a page, or navigates by id alone.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { t } from '@/i18n';
import { countLabel, members, people } from '@/i18n/format';
import { chatTitle } from '@/i18n/server';
import { withAt } from '@/i18n/text';
import { openChatScreen, router } from '@/lib/navigation';
import type { ExploreResultRecord, ListedChatRecord } from '@/lib/records';
import { type OwnedScreen, screenOf } from '@/lib/screens';
import { openPage } from '../common/open-page';
import { CALM, Pill, RowGuard, Txt, useFadeIn, useReducedMotion } from '../kit';
import { useTheme } from '../kit/look/theme';
import { FeaturedStrip } from './FeaturedStrip';
import { courseCount } from './found';
import { FoundRow } from './FoundRow';
import { useIsMember } from './use-is-member';

interface ResultsProps {
  found: ExploreResultRecord;
  isSearch: boolean;
  /**
   * Goes to the featured strip unchanged, together with `onJoin`. The rows below the strip don't
   * use either of them.
   */
  joining: string | null;
  onJoin: (chat: ListedChatRecord) => void;
}

/**
 * Returns a press handler instead of navigating at once, because it is called while the rows are
 * being rendered.
 */
const open = (name: OwnedScreen, id: string) => () => router.push(screenOf(name, id));

export function Results({ found, isSearch, joining, onJoin }: ResultsProps) {
  const { brands, featured, chats, academies, users } = found;
  const communities = t('explore.communitiesExplore');
  return (
    <>
      <Found title={t('brand.companies')} of={brands}>
        {(brand) => (
          <FoundRow
            id={brand.id}
            name={brand.name}
            avatar={brand.avatar}
            isVerified={!!brand.verified}
            facts={[
              brand.groups != null && countLabel(brand.groups, 'community'),
              brand.members != null && members(brand.members),
            ]}
            about={brand.about ?? undefined}
            onPress={() => openPage('brand', brand)}
          />
        )}
      </Found>
      {featured.length > 0 && (
        <View>
          <Heading>{communities}</Heading>
          <FeaturedStrip chats={featured} joining={joining} onPress={onJoin} />
        </View>
      )}
      <Found title={isSearch ? communities : t('explore.activeCommunitiesExplore')} of={chats}>
        {(chat) => <CommunityRow chat={chat} />}
      </Found>
      <Found title={t('explore.academiesExplore')} of={academies}>
        {(academy) => (
          <Appearing>
            <FoundRow
              id={academy.id}
              name={academy.name}
              avatar={academy.avatar}
              isVerified={academy.verified}
              facts={[withAt(academy.handle), courseCount(academy.courses)]}
              onPress={() => openPage('academy', academy)}
            />
          </Appearing>
        )}
      </Found>
      <Found title={t('explore.peopleExplore')} of={users}>
        {(user) => (
          <FoundRow
            id={user.id}
            name={user.name}
            avatar={user.avatar}
            facts={[withAt(user.username)]}
            onPress={open('user', user.id)}
          />
        )}
      </Found>
    </>
  );
}

/**
 * Keeps the values of `CALM` except for the duration. It stands outside the component, so every
 * render passes the same object.
 */
const APPEAR = { ...CALM, duration: 180 };

/**
 * A component of its own, because hooks can't be called in the function that `Found` runs once per
 * entry: the number of entries changes between answers.
 */
function Appearing({ children }: { children: ReactNode }) {
  return (
    <Animated.View style={useFadeIn(APPEAR, useReducedMotion(false))}>{children}</Animated.View>
  );
}

/**
 * Membership decides three things together: the pill in place of the arrow, what a screen reader
 * says for it, and whether a press opens the chat or the group's page. It is a component so that
 * each row can call the membership hook.
 */
function CommunityRow({ chat }: { chat: ListedChatRecord }) {
  const isMember = useIsMember(chat);
  const member = t('explore.memberExplore');
  // The approval text is appended to the member count, so both form one fact and no separator
  // comes between them.
  const needsApproval = chat.visibility === 'request';
  return (
    <FoundRow
      id={chat.id}
      name={chatTitle(chat)}
      avatar={chat.avatar}
      icon={chat.format === 'channel' ? 'megaphone' : 'users'}
      facts={[
        withAt(chat.handle),
        people(chat.member_count, chat.format) +
          (needsApproval ? t('explore.adminApprovalRequiredExplore') : ''),
      ]}
      end={isMember ? <Pill text={member} /> : undefined}
      endSaid={isMember && member}
      onPress={isMember ? () => openChatScreen(chat.id) : open('group', chat.id)}
    />
  );
}

interface FoundProps<One> {
  title: string;
  of: readonly One[];
  children: (one: One) => ReactNode;
}

/**
 * The key of a row is the entry's id, so ids must be unique within a section. Lines are drawn
 * above every entry but the first: three entries get two lines.
 */
function Found<One extends { id: string }>({ title, of, children }: FoundProps<One>) {
  const theme = useTheme();
  // This return must stay below `useTheme`, since a list can become empty or filled between
  // renders and the hooks have to run in the same order.
  if (of.length === 0) return null;
  return (
    <View>
      <Heading>{title}</Heading>
      <View style={[styles.block, { backgroundColor: theme.surface, borderColor: theme.line }]}>
        {of.map((one, index) => (
          <View key={one.id}>
            {index > 0 && <View style={[styles.line, { backgroundColor: theme.line }]} />}
            <RowGuard of={one}>{children(one)}</RowGuard>
          </View>
        ))}
      </View>
    </View>
  );
}

const Heading = ({ children }: { children: string }) => (
  <Txt w="bold" size={17} accessibilityRole="header" style={styles.heading}>
    {children}
  </Txt>
);

/**
 * The line starts where the texts of `FoundRow` start: 16 of padding, 48 of avatar and 12 of gap
 * make 76. A change to one of those needs a change here.
 */
const styles = StyleSheet.create({
  heading: { marginHorizontal: 16, marginTop: 20, marginBottom: 8 },
  block: { borderTopWidth: StyleSheet.hairlineWidth, borderBottomWidth: StyleSheet.hairlineWidth },
  line: { height: StyleSheet.hairlineWidth, marginStart: 76 },
});
