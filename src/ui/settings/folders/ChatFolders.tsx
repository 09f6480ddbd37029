/*
 * Lists the chat folders kept in the prefs and lets the user reorder, delete, edit and add them.
 * The screen subscribes to the stored list, and each change writes a whole new `folders` array
 * with `setPrefs`, which renders the rows again. A folder that is being added or edited lives
 * apart from that list, as a draft in the state of the screen. It goes to `FolderEditor` and comes
 * back changed, and it enters the prefs only when the editor saves it.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { commaList } from '@/i18n/format';
import { type FolderRecord, setPrefs, usePrefs } from '@/lib/prefs';
import { useStore } from '@/lib/store';
import { dateNow } from '@/platform/time';
import {
  Button,
  Empty,
  Header,
  Hint,
  IconButton,
  Row,
  SafeScrollView,
  Screen,
  Section,
  showDialog,
} from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { MOST_FOLDERS, moved, newFolder } from './folder-list';
import { FolderEditor } from './FolderEditor';

/**
 * Reads the list at the moment of the call. The handlers below use this rather than the list of
 * the last render, so a change never writes back an older list.
 */
const heldFolders = () => usePrefs.getState().folders;

/**
 * With folders a, b, c, moving c by -1 stores a, c, b. If the id is gone or the folder is already
 * at that end, the same order is stored again.
 */
const move = (id: string, by: -1 | 1) => setPrefs({ folders: moved(heldFolders(), id, by) });

const askToDelete = ({ id, name }: FolderRecord) =>
  showDialog(name, t('settings.deleteThisFolderItsChatsWillStayFolders'), [
    { text: t('admin.chat.cancelId'), style: 'cancel' },
    {
      text: t('admin.chat.deleteId'),
      style: 'destructive',
      // Runs only once the dialog is answered, so it filters the list as it is then, by id rather
      // than by place. Just the folder record goes.
      onPress: () => setPrefs({ folders: heldFolders().filter((folder) => folder.id !== id) }),
    },
  ]);

/** The folders that filter the chat list. They are stored on this device. */
export function ChatFolders() {
  const folders = usePrefs((prefs) => prefs.folders);
  // Null while the editor is closed. For a stored folder the draft starts as the stored record
  // itself, so it must be replaced by changed copies and not mutated.
  const [edited, setEdited] = useState<FolderRecord | null>(null);
  return (
    <Screen>
      <Header title={t('chats.chatFoldersChats')} />
      <SafeScrollView>
        {folders.length === 0 ? (
          <Empty
            icon="folder"
            title={t('settings.noFoldersYetFolders')}
            sub={t('settings.organizeYourCommunitiesIntoFoldersLikeTradingFolders')}
          />
        ) : (
          <Section title={t('settings.myFoldersFolders')}>
            {folders.map((folder, place) => (
              <FolderRow
                key={folder.id}
                folder={folder}
                isFirst={place === 0}
                isLast={place === folders.length - 1}
                onEdit={() => setEdited(folder)}
              />
            ))}
          </Section>
        )}
        <Button
          icon="plus"
          title={t('settings.newFolderFolders')}
          disabled={folders.length >= MOST_FOLDERS}
          onPress={() => setEdited(newFolder(dateNow()))}
          style={styles.button}
        />
        <Hint>{t('settings.foldersAppearInThisOrderYouCanFolders')}</Hint>
      </SafeScrollView>
      <FolderEditor draft={edited} onChange={setEdited} onClose={() => setEdited(null)} />
    </Screen>
  );
}

interface FolderRowProps {
  folder: FolderRecord;
  isFirst: boolean;
  isLast: boolean;
  onEdit: () => void;
}

function FolderRow({ folder, isFirst, isLast, onEdit }: FolderRowProps) {
  const theme = useTheme();
  const { id, name } = folder;
  // A folder holds chat ids, and some may no longer be in the store: with three ids and one chat
  // missing, the row shows 2. The selector returns a number, so the row isn't rendered again while
  // the count stays the same.
  const count = useStore(({ chats }) => folder.chats.filter((chat) => chats[chat]).length);
  return (
    <View style={[styles.line, { backgroundColor: theme.surface }]}>
      <View style={styles.folder}>
        <Row
          icon="folder"
          title={name}
          sub={t('settings.chatsFolders', { arg1: count })}
          chevron={false}
          onPress={onEdit}
        />
      </View>
      <View style={styles.turned}>
        <IconButton
          icon="down"
          label={commaList([t('settings.moveUpFolders'), name])}
          color={theme.ink2}
          disabled={isFirst}
          onPress={() => move(id, -1)}
        />
      </View>
      <IconButton
        icon="down"
        label={commaList([t('settings.moveDownFolders'), name])}
        color={theme.ink2}
        disabled={isLast}
        onPress={() => move(id, 1)}
      />
      <IconButton
        icon="trash"
        label={commaList([t('admin.chat.deleteId'), name])}
        color={theme.danger}
        onPress={() => void askToDelete(folder)}
      />
    </View>
  );
}

/**
 * `turned` makes the up arrow from the "down" icon by half a turn. `minWidth: 0` lets a long
 * folder name shrink instead of pushing the buttons out of the line.
 */
const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', paddingEnd: 6 },
  folder: { flex: 1, minWidth: 0 },
  turned: { transform: [{ rotate: '180deg' }] },
  button: { marginHorizontal: 16, marginTop: 18 },
});
