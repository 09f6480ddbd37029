/*
 * Lists what was sent in a chat, one tab at a time. `useChatFiles` loads the pages of the chosen
 * tab, the filters here drop what this user may not see, and the rest becomes typed rows that
 * `LongList` draws. Archiving changes the shown page first and then reloads it. With a
 * `groupHeader` the same list comes without screen, tabs and storage rules, and the scroll
 * position passes in and out through the props.
 */
import { type ReactElement, useRef, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { t, type TextKey } from '@/i18n';
import { chatTitle } from '@/i18n/server';
import { errText } from '@/lib/error-texts';
import { openChatScreen } from '@/lib/navigation';
import { hasPrivateVisibility, isProtectedChat } from '@/lib/private-messages';
import type { FileItemRecord, MessageRecord } from '@/lib/records';
import { isTeam } from '@/lib/rights';
import { useOriginalDeadline } from '@/lib/share/original';
import { useStore } from '@/lib/store';
import {
  besideText,
  Button,
  Empty,
  Header,
  type IconName,
  LongList,
  Screen,
  SettingsLoadState,
  TextColumn,
  Txt,
  useScreenBottomPadding,
} from '../kit';
import { FileRow, LinkRow } from './FileRow';
import { FilesTabs } from './FilesTabs';
import { FileTile } from './FileTile';
import { type FilesTab, TABS } from './pages';
import { policyOf } from './retention';
import { AwaitedRules, RetentionLines, StorageCard } from './StorageCard';
import { type ChatFiles, useChatFiles, useChatStorage } from './use-chat-files';
import { useFileActions } from './use-file-actions';
import { hasOriginal, isRestricted, isVisible } from './visibility';

interface ChatFilesListProps {
  id: string;
  /** The first tab. Any other value means photos and videos. */
  startTab?: string;
  /** Replaces header and tabs: the list is then part of another screen and shows only one tab. */
  groupHeader?: ReactElement;
  /** Scroll position of the list that this one replaces, under the same header. */
  startAt?: number;
  onScrolled?: (offset: number) => void;
}

/**
 * The record type demands an entry for every tab, so a new tab without an icon and a title doesn't
 * compile.
 */
const EMPTY: Record<FilesTab, [icon: IconName, title: TextKey]> = {
  media: ['image', 'chat.files.noPhotosOrVideosId'],
  docs: ['doc', 'chat.files.noFilesYetId'],
  voice: ['mic', 'chat.files.noFilesYetId'],
  links: ['link', 'chat.files.noLinksYetId'],
  archived: ['bookmark', 'chat.files.noArchivedFilesId'],
};

const COLUMNS = 3;
const SIDE = 12;
const GAP = 4;
/**
 * Only an estimate for the list, used on every tab except media, where the height follows from the
 * tile.
 */
const USUAL_ROW = 64;
/** Distance from the end at which the next page is fetched, as a share of the screen. */
const NEAR_END = 0.45;

/**
 * One row of the list. In the grid a row holds up to `COLUMNS` files, elsewhere exactly one file
 * or message.
 */
type ListRow =
  | { key: string; kind: 'tiles'; files: FileItemRecord[] }
  | { key: string; kind: 'file'; file: FileItemRecord }
  | { key: string; kind: 'link'; message: MessageRecord };

/**
 * Cuts the files into rows of three: 7 files give 3 rows, with 3, 3 and 1 files.
 */
const tileRows = (files: readonly FileItemRecord[]): ListRow[] =>
  Array.from({ length: Math.ceil(files.length / COLUMNS) }, (_, row) => {
    const own = files.slice(row * COLUMNS, (row + 1) * COLUMNS);
    // The first file exists, because rounding up never creates a row without files. Its id serves
    // as the key, so a new file at the front changes the keys of the rows after it.
    return { key: own[0]!.id, kind: 'tiles', files: own };
  });

/** Everything that was sent in a chat, by its kind. */
export function ChatFilesList(props: ChatFilesListProps) {
  const { id, startTab, groupHeader, startAt = 0, onScrolled } = props;
  const isEmbedded = groupHeader !== undefined;
  const chat = useStore(({ chats }) => chats[id]);
  const myId = useStore(({ me }) => me?.id);
  // `startTab` counts only for the first render. A later change of the prop doesn't switch the
  // tab.
  const [tab, setTab] = useState(TABS.find((one) => one === startTab) ?? 'media');
  const library = useChatFiles(id, tab);
  // Storage figures are asked for only on the full screen and only for the chat's team.
  const runsStorage = !isEmbedded && isTeam(chat);
  const { storage, isAwaited } = useChatStorage(id, runsStorage);
  const policy = policyOf(library.retention, storage);

  // Undefined both while loading and after a failure. The empty state below tells the two apart.
  const page = library.loaded.kind === 'ready' ? library.loaded.value : undefined;
  // The second condition makes a file leave the archived tab as soon as its record changes, before
  // the reload has finished.
  const files = (page?.files ?? []).filter(
    (file) => isVisible(file, id, chat, myId) && (tab !== 'archived' || file.archived),
  );
  const messages = (page?.messages ?? []).filter((m) => hasPrivateVisibility(chat, m, myId));
  const rows: ListRow[] =
    tab === 'media'
      ? tileRows(files)
      : tab === 'links'
        ? messages.map((message) => ({ key: message.id, kind: 'link', message }))
        : files.map((file) => ({ key: file.id, kind: 'file', file }));

  const mayArchive = !!page?.can_archive && !isProtectedChat(chat, id);
  // Puts the changed record in place of the old one by id, so the bookmark changes at once. The
  // reload then brings the list in line with the server. Without a page there is nothing to
  // replace, and only the reload runs.
  const onArchived = (changed: FileItemRecord) => {
    if (page) {
      const now = page.files?.map((file) => (file.id === changed.id ? changed : file));
      library.show({ ...page, files: now });
    }
    library.reload();
  };
  const actions = useFileActions(id, chat, mayArchive ? onArchived : undefined);
  // Without `toggle`, a private file has no bookmark button in a row and no long press in the
  // grid.
  const actionsFor = (file: FileItemRecord) =>
    file.private ? { ...actions, toggle: undefined } : actions;

  const originals = files.filter((file) => hasOriginal(file, id, chat));
  // Passes on the earliest deadline among the visible originals: of 500 and 300 it is 300. The
  // check for an empty list is needed because `Math.min()` without arguments is `Infinity`. The
  // `!` relies on `hasOriginal` accepting only files that have a deadline.
  useOriginalDeadline(
    originals.length > 0
      ? Math.min(...originals.map(({ original_until: until }) => until!))
      : undefined,
  );

  // The window's size serves for the first render, until the list reports its own in `onLayout`.
  const [{ width, height }, setSize] = useState<{ width: number; height: number }>(
    useWindowDimensions(),
  );
  const column = width - 2 * besideText(width);
  // What is left after both side margins and the two gaps, split by three. A column of 360 gives
  // (360 - 24 - 8) / 3, about 109.3. A very narrow column would make it negative, hence the lower
  // limit of 0.
  const side = Math.max(0, (column - 2 * SIDE - (COLUMNS - 1) * GAP) / COLUMNS);
  const drawRow = (row: ListRow) => {
    switch (row.kind) {
      case 'tiles':
        return (
          <View style={styles.tiles}>
            {row.files.map((file) => (
              <FileTile
                key={file.id}
                file={file}
                side={side}
                isProtected={isRestricted(file, id, chat)}
                hasOriginal={originals.includes(file)}
                storageV2={policy.storageV2}
                actions={actionsFor(file)}
              />
            ))}
          </View>
        );
      case 'file':
        return (
          <FileRow file={row.file} storageV2={policy.storageV2} actions={actionsFor(row.file)} />
        );
      case 'link':
        return (
          <LinkRow message={row.message} onPress={() => openChatScreen(id, row.message.seq)} />
        );
    }
  };

  /** Keeps the scroll position, so that the tabs don't move if the next one has less content. */
  const scrolled = useRef(0);
  // The offset that must stay reachable. The content is at least this much higher than the list:
  // at offset 200 in a list 700 high, the minimum is 900. At 0 no minimum is set.
  const [above, setAbove] = useState(startAt);
  // Reads the offset from the ref at the moment of the press. State would render the whole list
  // again on each scroll event.
  const choose = (next: FilesTab) => {
    setAbove(scrolled.current);
    setTab(next);
  };
  const bottom = useScreenBottomPadding(30);

  /** After a failure, no space is reserved for the storage rules. */
  const [hasFailed, setFailed] = useState(false);
  // Sets state during the render, which React allows for a component's own state. The `!hasFailed`
  // check stops it from repeating forever. Nothing resets the flag, so a retry doesn't bring the
  // placeholder back.
  if (library.loaded.kind === 'failed' && !hasFailed) setFailed(true);
  // The order matters: the card with figures comes first, then its placeholder, then the plain
  // retention lines. The last placeholder appears when nothing is known yet, but not on the links
  // tab.
  const rules = () => {
    if (storage?.storage)
      return <StorageCard storage={storage.storage} wallet={storage.wallet} policy={policy} />;
    if (isAwaited && !hasFailed)
      return <AwaitedRules hasCard policy={library.retention && policy} />;
    if (library.retention) return <RetentionLines policy={policy} />;
    return !hasFailed && tab !== 'links' && <AwaitedRules hasCard={false} />;
  };

  // After a failed page, scrolling doesn't ask again. Otherwise staying near the end could repeat
  // the failing request, so only the button in `NextPage` retries.
  const nearEnd = () => {
    if (library.paging.kind !== 'failed') library.loadMore();
  };
  const [icon, nothing] = EMPTY[tab];
  const list = (
    <LongList
      data={rows}
      keyExtractor={({ key }) => key}
      renderItem={({ item }) => <TextColumn>{drawRow(item)}</TextColumn>}
      estimatedItemSize={tab === 'media' ? side + GAP : USUAL_ROW}
      drawDistance={400}
      initialScrollOffset={startAt}
      onLayout={({ nativeEvent }) => setSize(nativeEvent.layout)}
      onScroll={({ nativeEvent }) => {
        scrolled.current = nativeEvent.contentOffset.y;
        onScrolled?.(scrolled.current);
      }}
      onEndReachedThreshold={NEAR_END}
      onEndReached={nearEnd}
      showsVerticalScrollIndicator={false}
      ListHeaderComponent={
        groupHeader ?? (
          <TextColumn>
            <View style={styles.top}>
              {rules()}
              <View style={styles.tabs}>
                <FilesTabs tab={tab} choose={choose} />
              </View>
            </View>
          </TextColumn>
        )
      }
      ListEmptyComponent={
        page ? (
          <Empty
            icon={icon}
            title={t(nothing)}
            sub={
              tab === 'archived' && mayArchive
                ? t('chat.files.touchAndHoldAnyFileInTheId')
                : undefined
            }
          />
        ) : (
          <SettingsLoadState
            error={library.loaded.kind === 'failed' ? errText(library.loaded.error) : null}
            retry={library.reload}
          />
        )
      }
      ListFooterComponent={page && page.next !== null ? <NextPage {...library} /> : null}
      contentContainerStyle={{ paddingBottom: bottom, minHeight: above > 0 ? above + height : 0 }}
      style={styles.list}
    />
  );
  // The surrounding screen already has its own frame and header.
  if (isEmbedded) return list;
  return (
    <Screen>
      <Header
        title={t('chat.files.filesAndLinksId')}
        subtitle={chat ? chatTitle(chat) : undefined}
      />
      {list}
    </Screen>
  );
}

/** The end of the loaded files. The next page loads by itself, or after a failure by a press. */
function NextPage({ paging, loadMore }: Pick<ChatFiles, 'paging' | 'loadMore'>) {
  // One button serves both cases: its title changes after a failure, and the reason appears above
  // it.
  const hasFailed = paging.kind === 'failed';
  return (
    <View style={styles.more}>
      {hasFailed && (
        <Txt dim={2} center>
          {errText(paging.error)}
        </Txt>
      )}
      <Button
        small
        kind="ghost"
        title={t(hasFailed ? 'common.tryAgain' : 'security.loadMore')}
        loading={paging.kind === 'loading'}
        onPress={loadMore}
      />
    </View>
  );
}

/**
 * The negative margin of `tabs` cancels the side padding of `top`, so both have to use `SIDE`.
 */
const styles = StyleSheet.create({
  list: { flex: 1 },
  top: { gap: 10, paddingHorizontal: SIDE, paddingTop: 12, paddingBottom: 8 },
  /** Extends the strip to the edges of the screen, where it fades. */
  tabs: { marginHorizontal: -SIDE },
  tiles: { flexDirection: 'row', gap: GAP, paddingHorizontal: SIDE, marginBottom: GAP },
  more: { alignItems: 'center', gap: 8, padding: 16 },
});
