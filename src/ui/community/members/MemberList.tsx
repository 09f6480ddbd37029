/*
 * Draws the loaded members of a chat as a recycled list and carries out what the user picks for
 * one of them. useMembers supplies the pages and a tap on a row opens a profile or the actions
 * sheet. A pick there goes through carryOut, mostly to useModeration, whose changes are written
 * back into the loaded page with withChange. One state, `open`, holds both the kind of sheet and
 * its member, so the two sheets can't be open together. What is offered is worked out again from
 * the chat on each render, so an open sheet follows the user's rights.
 */
import { type ReactElement, useEffect, useEffectEvent, useState } from 'react';
import { ActivityIndicator, StyleSheet, useWindowDimensions, View } from 'react-native';
import { t } from '@/i18n';
import type { ChatRecord, MemberPageRecord, MemberRecord } from '@/lib/records';
import { isTeam } from '@/lib/rights';
import { useStore } from '@/lib/store';
import { toast } from '@/lib/toast';
import { openScreen } from '../../common/open-screen';
import {
  Button,
  columns,
  Hint,
  LongList,
  type Pages,
  RowGuard,
  ScreenAwaited,
  Txt,
  useScreenBottomPadding,
  useSpokenResults,
} from '../../kit';
import { useTheme } from '../../kit/look/theme';
import type { ChatMembersListProps } from './ChatMembersList';
import { canOpenMember, type MemberAction, memberActions } from './member-actions';
import { withChange } from './member-changes';
import { MemberRow } from './MemberRow';
import { MemberSheet } from './MemberSheet';
import { MembersTop } from './MembersTop';
import { MuteMemberSheet } from './MuteMemberSheet';
import { useMembers } from './use-members';
import { useModeration } from './use-moderation';

interface MemberListProps extends Pick<ChatMembersListProps, 'startAt' | 'onScrolled'> {
  chat: ChatRecord;
  search: string;
  adminsOnly: boolean;
  startAdding?: boolean;
  /** The header of the screen around the list. */
  header?: ReactElement;
}

/**
 * A row's body is at least 64 high and has a hairline border below. The list uses this as its
 * estimate of a row's height.
 */
const USUAL_ROW = 65;
/** The next page loads this many screens before the end. */
const NEAR_END = 0.5;

/** The open sheet, and its member. */
type Open = { sheet: 'actions' | 'mute'; member: MemberRecord } | null;

export function MemberList(props: MemberListProps) {
  const { chat, search, adminsOnly, startAdding, header, startAt = 0, onScrolled } = props;
  const { id } = chat;
  const myId = useStore(({ me }) => me?.id);
  const members = useMembers(chat, search);
  const { loaded, loadMore, reload, show } = members;
  const page = loaded.kind === 'ready' ? loaded.value : undefined;
  // The filter for administrators runs on what has been loaded, so a page of plain members adds no
  // row at all. Nobody and End both allow for this before they treat a short list as complete.
  const rows = (page?.members ?? []).filter(({ role }) => !adminsOnly || role !== 'member');

  // The number of results is final only once the last page is in (`next` is null). Until then null
  // is passed instead of a count that could still grow.
  useSpokenResults(search, search && page?.next === null ? rows.length : null);

  const [open, setOpen] = useState<Open>(null);
  const about = (sheet: 'actions' | 'mute') => (open?.sheet === sheet ? open.member : null);
  const { changing, moderate, mute, kick, openPermissions } = useModeration(chat, {
    // `change` is the member's id followed by the MemberChange, the arguments that withChange
    // takes after the page.
    changed: (...change) => show((shown) => withChange(shown, ...change)),
    reload,
  });
  const actionsFor = (member: MemberRecord) => memberActions(chat, member, myId);
  const openProfile = (member: MemberRecord) => openScreen('user', member.id, { chatId: id });
  const openActions = (member: MemberRecord) => setOpen({ sheet: 'actions', member });
  // Muting needs a duration first, so it only switches to the second sheet. The default case gets
  // 'demote', 'promote' and 'unmute', which are passed on under their own names; a new
  // MemberAction without a case would end up there too.
  const carryOut = (action: MemberAction, member: MemberRecord) => {
    switch (action) {
      case 'profile':
        return openProfile(member);
      case 'permissions':
        return openPermissions(member);
      case 'mute':
        return setOpen({ sheet: 'mute', member });
      case 'remove':
      case 'ban':
        return void kick(member, action === 'ban');
      // A coach is an owner with a title, and losing that post is sent as a demotion.
      case 'uncoach':
        return void moderate(member, 'demote');
      default:
        return void moderate(member, action);
    }
  };
  const drawRow = (member: MemberRecord) => {
    const hasActions = actionsFor(member).length > 0;
    const hasProfile = canOpenMember(member, myId);
    // Under a header, a tap opens the actions if there are any. On the list's own page it opens
    // the profile, and the actions only for a member without one. If there is neither, the row
    // gets no onPress and this value isn't used.
    const tap = hasActions && (header || !hasProfile) ? openActions : openProfile;
    return (
      <MemberRow
        member={member}
        isMe={member.id === myId}
        isBusy={changing.has(member.id)}
        onPress={hasActions || hasProfile ? tap : undefined}
        onActions={hasActions ? openActions : undefined}
      />
    );
  };

  const paddingBottom = useScreenBottomPadding();
  // Added to startAt, this is the least height of the content. With startAt 400 and a window of
  // 800, the content is at least 1200 high, so the offset 400 can be reached even before the rows
  // are there.
  const { height } = useWindowDimensions();
  // An open sheet closes when the user loses the right to its actions. A notice says why.
  const subject = about('actions');
  // The member is the record from the moment the sheet opened, but the chat is the current one, so
  // a lost right empties this list on the next render.
  const offered = subject ? actionsFor(subject) : [];
  const muting = about('mute');
  // The second sheet needs 'mute' itself; other remaining actions don't keep it open.
  const canMute = !!muting && actionsFor(muting).includes('mute');
  const [denials, setDenials] = useState(0);
  // For the actions sheet `offered` decides, because `muting` is null then. For the mute sheet
  // `offered` is always empty, so canMute decides. Setting state while rendering makes React
  // render again at once, and the null in `open` keeps this from looping.
  if (open && offered.length === 0 && !canMute) {
    setOpen(null); // else it would reopen with the right
    setDenials(denials + 1);
  }
  // As an effect event it reads the current chat without making it a dependency of the effect.
  // Otherwise each change of the chat would show the notice again.
  const sayWhy = useEffectEvent(() =>
    toast(t(isTeam(chat) ? 'api.youDontHavePermissionToDoThis' : 'api.admin_only'), 'err'),
  );
  // A counter, unlike a flag, changes at each closing (0, 1, 2), so the notice appears every time.
  // The initial 0 keeps it silent on mount.
  useEffect(() => {
    if (denials > 0) sayWhy();
  }, [denials]);
  return (
    <>
      <LongList
        data={rows}
        keyExtractor={(member) => member.id}
        renderItem={({ item }) => (
          <RowGuard of={item}>
            <View style={columns.text}>{drawRow(item)}</View>
          </RowGuard>
        )}
        extraData={[chat, changing]}
        recycleItems
        estimatedItemSize={USUAL_ROW}
        initialScrollOffset={startAt}
        onScroll={({ nativeEvent }) => onScrolled?.(nativeEvent.contentOffset.y)}
        keyboardShouldPersistTaps="handled"
        onEndReachedThreshold={NEAR_END}
        onEndReached={() => {
          // After a failure, scrolling near the end must not send the request again and again; the
          // button in End retries instead.
          if (!hasFailed(members)) loadMore();
        }}
        ListHeaderComponent={
          <View>
            {header}
            {!header && !adminsOnly && (
              <View style={columns.text}>
                <MembersTop chat={chat} startAdding={startAdding} onAdded={reload} />
                {rows.length > 0 && (
                  <Txt w="bold" size={13} dim={3} accessibilityRole="header" style={styles.heading}>
                    {t('chatErgonomics.members')}
                  </Txt>
                )}
              </View>
            )}
            {page?.hidden && (
              <View style={styles.note}>
                <Hint>{t('chat.info.adminsMemberListHiddenId')}</Hint>
              </View>
            )}
          </View>
        }
        ListEmptyComponent={
          page ? (
            <Nobody page={page} search={search} adminsOnly={adminsOnly} />
          ) : (
            <ScreenAwaited loaded={loaded} retry={reload} />
          )
        }
        ListFooterComponent={page ? <End {...members} page={page} adminsOnly={adminsOnly} /> : null}
        contentContainerStyle={{ paddingBottom, minHeight: startAt > 0 ? startAt + height : 0 }}
        style={styles.list}
      />
      <MemberSheet
        member={offered.length > 0 ? subject : null}
        actions={offered}
        onClose={() => setOpen(null)}
        onPick={carryOut}
      />
      <MuteMemberSheet
        member={canMute ? muting : null}
        onClose={() => setOpen(null)}
        onMute={(member, seconds) => void mute(member, seconds)}
      />
    </>
  );
}

/** Whether the last load has failed, so that members may be missing. */
const hasFailed = ({ loaded, paging }: Pages<MemberPageRecord>): boolean =>
  paging.kind === 'failed' || (loaded.kind === 'ready' && loaded.failure !== undefined);

interface NobodyProps {
  page: MemberPageRecord;
  search: string;
  adminsOnly: boolean;
}

function Nobody({ page, search, adminsOnly }: NobodyProps) {
  // A hidden list already has its note in the header. Among administrators, an empty list proves
  // nothing while further pages may still contain some.
  if (page.hidden || (adminsOnly && page.next !== null)) return null;
  return (
    <View style={styles.nobody}>
      <Txt dim={2} center>
        {t(
          search.trim()
            ? 'features.noMemberMatches'
            : adminsOnly
              ? 'groupSections.noAdministrators'
              : 'groupSections.noMembers',
        )}
      </Txt>
    </View>
  );
}

interface EndProps extends Pages<MemberPageRecord> {
  page: MemberPageRecord;
  adminsOnly: boolean;
}

/** The end of the loaded members. More load by themselves or, after a failure, on a press. */
function End({ page, adminsOnly, ...members }: EndProps) {
  const { paging, loadMore, reload } = members;
  const theme = useTheme();
  const isFailed = hasFailed(members);
  if (!isFailed && page.next === null) return null;
  // The full list loads its next page on scrolling, so a spinner is enough. With administrators
  // only, a page may add no rows to scroll through, so a button offers the next one.
  if (!isFailed && !adminsOnly)
    return <ActivityIndicator color={theme.accent} style={styles.end} />;
  // If the next page failed, loadMore asks for that page again. If the failure is on the loaded
  // list itself, reload is needed.
  return (
    <View style={styles.end}>
      <Button
        small
        kind="ghost"
        title={t(isFailed ? 'features.retryMembers' : 'security.loadMore')}
        loading={paging.kind === 'loading'}
        onPress={isFailed && paging.kind !== 'failed' ? reload : loadMore}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  list: { flex: 1 },
  heading: { marginHorizontal: 18, marginTop: 18, marginBottom: 6 },
  note: { paddingBottom: 8 },
  nobody: { padding: 28 },
  end: { alignItems: 'center', padding: 16 },
});
