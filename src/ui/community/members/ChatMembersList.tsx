/*
 * Shows the members of one community, either as a page of its own with a title and a search field,
 * or embedded below a header that the caller passes in. The presence of `header` alone decides
 * between the two, and both end in MemberList, which loads and draws the rows. The page keeps the
 * search text in its state and hands it down; the embedded list gets an empty search and the
 * scroll props instead. If the store has no such chat, or the user hasn't joined it, UnknownChat
 * takes the place of the list inside the same kind of frame.
 */
import { type ReactElement, useRef, useState } from 'react';
import { ScrollView, StyleSheet, type View } from 'react-native';
import { formatNumber, t } from '@/i18n';
import type { ChatRecord } from '@/lib/records';
import { useStore } from '@/lib/store';
import { useCommunityRights } from '../../common/community-rights';
import { UnknownChat } from '../../common/CommunityPage';
import {
  focusInPage,
  Header,
  IconButton,
  Screen,
  SearchField,
  useEscape,
  useStepBack,
} from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { MemberList } from './MemberList';

export interface ChatMembersListProps {
  id: string;
  /** Opens the form that adds a member at once. */
  startAdding?: boolean;
  /**
   * The header of the screen around the list, which scrolls with it. Without one, the list is a
   * screen of its own.
   */
  header?: ReactElement;
  adminsOnly?: boolean;
  /** The scroll position of the list that it replaces, under the same header. */
  startAt?: number;
  onScrolled?: (offset: number) => void;
}

/** The members of a community, with the team's actions. */
export function ChatMembersList({
  id,
  startAdding = false,
  header,
  adminsOnly = false,
  ...place
}: ChatMembersListProps) {
  const chat = useStore(({ chats }) => chats[id]);
  const isJoined = useCommunityRights(id)?.isJoined;
  if (!chat || !isJoined) {
    return header ? (
      <ScrollView style={styles.list}>
        {header}
        <UnknownChat id={id} />
      </ScrollView>
    ) : (
      <Screen>
        <Header title={t('groupSections.memberList')} />
        <UnknownChat id={id} />
      </Screen>
    );
  }
  // The embedded list isn't given startAdding, since MemberList draws the form for adding only
  // when it has no header. The scroll props in `place` go to the embedded list alone; the page
  // starts at the top.
  return header ? (
    <MemberList chat={chat} header={header} adminsOnly={adminsOnly} search="" {...place} />
  ) : (
    <MembersPage chat={chat} startAdding={startAdding} adminsOnly={adminsOnly} />
  );
}

const LONGEST_SEARCH = 80;

interface MembersPageProps {
  chat: ChatRecord;
  startAdding: boolean;
  adminsOnly: boolean;
}

function MembersPage({ chat, startAdding, adminsOnly }: MembersPageProps) {
  const theme = useTheme();
  // Null means that the field is closed, and an empty string that it is open with nothing typed.
  // Deleting the last letter therefore keeps the field open.
  const [search, setSearch] = useState<string | null>(null);
  const isSearching = search !== null;
  const opener = useRef<View>(null);
  const close = () => setSearch(null);
  useStepBack(isSearching, close);
  // The field disappears on Escape, so the focus goes back to the button that opened it.
  useEscape(isSearching, () => {
    close();
    focusInPage(opener.current);
  });
  return (
    <Screen>
      <Header
        title={
          adminsOnly
            ? t('groupSections.administrators')
            : chat.member_count === undefined
              ? t('chatErgonomics.members')
              : t('features.membersCount', { count: formatNumber(chat.member_count) })
        }
        right={
          <IconButton
            ref={opener}
            icon={isSearching ? 'close' : 'search'}
            label={t(isSearching ? 'common.cancel' : 'features.searchMembers')}
            color={theme.barInk}
            onPress={isSearching ? close : () => setSearch('')}
          />
        }
      >
        {isSearching ? (
          <SearchField
            label={t('features.searchMembers')}
            value={search}
            maxLength={LONGEST_SEARCH}
            onChangeText={setSearch}
          />
        ) : undefined}
      </Header>
      <MemberList
        chat={chat}
        startAdding={startAdding}
        adminsOnly={adminsOnly}
        search={search ?? ''}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({ list: { flex: 1 } });
