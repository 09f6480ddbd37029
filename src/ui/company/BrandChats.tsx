/*
 * Lists the company's chats that the user may see, with a search once there are many. The chats
 * pass through two filters, first visibility and then the query, and everything below works on the
 * result. Joining is handled here for all rows by one hook, so that while one chat is being
 * joined, the buttons of all rows are blocked. A declined request reloads the list.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { matchesCommunity, normalizeCommunitySearch } from '@/i18n/community';
import type { BrandChatRecord, BrandDetailsRecord } from '@/lib/records';
import { openScreen } from '../common/open-screen';
import { useDeclined } from '../common/use-hub-events';
import { useListJoining } from '../joining/use-list-joining';
import { Empty, Input, NoResults, RowGuard, Section, useSpokenResults } from '../kit';
import { BrandChatRow } from './BrandChatRow';

/** A list up to this length has no search. */
const FEW = 8;

/**
 * A private chat is shown only to those whose status is 'member'.
 */
const isListed = ({ visibility, status }: BrandChatRecord) =>
  visibility !== 'private' || status === 'member';

/** Leaves out the company's name and handle, which all of the chats share. */
const found = (chats: readonly BrandChatRecord[], query: string): readonly BrandChatRecord[] =>
  query === ''
    ? chats
    : chats.filter(({ title, handle }) => matchesCommunity({ title, handle }, query));

interface BrandChatsProps {
  details: BrandDetailsRecord;
  reload: () => void;
}

/** The company's groups and channels, each with the action that the user can take. */
export function BrandChats({ details: { brand, chats }, reload }: BrandChatsProps) {
  const [text, setText] = useState('');
  useDeclined(reload);
  const { joining, join: takeAction } = useListJoining({
    reload,
    // A chat that can't be joined directly from the list leads to its own screen.
    needsAccess: (id) => openScreen('group', id),
  });
  const listed = chats.filter(isListed);
  // Counts only the listed chats: of 12 with 4 hidden private ones, 8 remain and there is no
  // search, while 9 would have one.
  const isSearchable = listed.length > FEW;
  const query = isSearchable ? normalizeCommunitySearch(text).replace(/^@/, '') : '';
  const shown = found(listed, query);
  // An empty query passes null, not the full count, since there are no search results to speak of.
  useSpokenResults(query, query === '' ? null : shown.length);
  return (
    <>
      <Section title={t('brand.groups')}>
        {isSearchable && (
          <Input
            value={text}
            onChangeText={setText}
            placeholder={t('brand.searchGroups')}
            inputMode="search"
            returnKeyType="search"
            autoCorrect={false}
            autoCapitalize="none"
            style={styles.search}
          />
        )}
        {shown.map((chat) => (
          <RowGuard key={chat.id} of={chat}>
            <BrandChatRow
              chat={chat}
              company={brand}
              isJoining={joining === chat.id}
              isWaiting={joining !== null}
              onEnter={(joined) => takeAction({ id: chat.id, joined })}
            />
          </RowGuard>
        ))}
      </Section>
      {shown.length === 0 &&
        (query === '' ? <Empty icon="users" title={t('brand.noGroups')} /> : <NoResults />)}
    </>
  );
}

const styles = StyleSheet.create({ search: { marginHorizontal: 16, marginVertical: 10 } });
