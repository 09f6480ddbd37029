/*
 * Edits one folder in a sheet, with a name field and a list of chats to tick. The draft belongs to
 * the parent: typing or ticking sends a changed copy through `onChange`, and the sheet shows what
 * comes back as `draft`. Only `save` touches the prefs, after it has checked the draft, and then
 * it closes the sheet. Closing in another way stores nothing.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { type FolderRecord, setPrefs, usePrefs } from '@/lib/prefs';
import type { ChatRecord } from '@/lib/records';
import { useStore } from '@/lib/store';
import { hideLeftNotices, toast } from '@/lib/toast';
import { ChatPicture, listedTitle } from '../../chat-row';
import {
  Button,
  Caption,
  Icon,
  Input,
  ListTitle,
  Press,
  Sheet,
  Txt,
  underWhite,
  useSteadyOrder,
} from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { chatsToPick, LONGEST_NAME, withFolder } from './folder-list';

interface FolderEditorProps {
  /** Null closes the editor. Changes aren't stored until they are saved. */
  draft: FolderRecord | null;
  /**
   * Gets a whole new draft each time, not just the changed field.
   */
  onChange: (draft: FolderRecord) => void;
  onClose: () => void;
}

export function FolderEditor({ draft, onChange, onClose }: FolderEditorProps) {
  // A draft counts as known when the prefs already have its id, and this only chooses the title.
  // With no draft the id is undefined and matches no folder.
  const isKnown = usePrefs(({ folders }) => folders.some(({ id }) => id === draft?.id));
  const title = t(isKnown ? 'settings.editFolderFolders' : 'settings.newFolderFolders');
  // A name of nothing but spaces or an empty choice of chats stops here with a toast, and the
  // sheet stays open with the draft as it was.
  const save = () => {
    if (!draft) return;
    if (draft.name.trim() === '') return toast(t('settings.enterAFolderNameFolders'), 'err');
    if (draft.chats.length === 0) return toast(t('settings.selectAtLeastOneChatFolders'), 'err');
    // `withFolder` trims the name, so " Work " is stored as "Work", and then replaces the folder
    // with the same id or appends it. `MOST_FOLDERS` isn't checked here: the button that starts a
    // new draft keeps that limit.
    setPrefs({ folders: withFolder(usePrefs.getState().folders, draft) });
    hideLeftNotices(); // hides complaints about missing input
    onClose();
  };
  return (
    <Sheet
      open={draft !== null}
      onClose={onClose}
      keyboardAware
      accessibilityLabel={title}
      footer={<Button title={t('academy.manage.saveId')} onPress={save} />}
    >
      <View style={styles.form}>
        <Txt w="bold" size={19} accessibilityRole="header">
          {title}
        </Txt>
        <Input
          value={draft?.name}
          onChangeText={(name) => draft && onChange({ ...draft, name })}
          placeholder={t('settings.folderNameFolders')}
          maxLength={LONGEST_NAME}
        />
        <Caption>{t('settings.selectChatsFolders')}</Caption>
      </View>
      {draft && <Chats picked={draft.chats} onPick={(chats) => onChange({ ...draft, chats })} />}
    </Sheet>
  );
}

interface ChatsProps {
  picked: readonly string[];
  onPick: (picked: string[]) => void;
}

/**
 * Each press adds or removes only its own id. Picked ids that have no row here therefore stay in
 * the draft, and new ones go to the end.
 */
function Chats({ picked, onPick }: ChatsProps) {
  // `chatsToPick` leaves out chats of the kind "dm" and puts the latest first. A chat without
  // `last_at` counts as 0 and so sorts last. The sort works on a fresh array, so the store isn't
  // changed.
  const chats = useSteadyOrder(chatsToPick(Object.values(useStore((state) => state.chats))));
  return chats.map((chat) => {
    const isPicked = picked.includes(chat.id);
    return (
      <ChatToPick
        key={chat.id}
        chat={chat}
        isPicked={isPicked}
        onPress={() =>
          onPick(isPicked ? picked.filter((id) => id !== chat.id) : [...picked, chat.id])
        }
      />
    );
  });
}

interface ChatToPickProps {
  chat: ChatRecord;
  isPicked: boolean;
  onPress: () => void;
}

function ChatToPick({ chat, isPicked, onPress }: ChatToPickProps) {
  const theme = useTheme();
  const title = listedTitle(chat);
  // Colours both the background and the border of a picked mark, which turns the ring into a solid
  // disc under the check.
  const fill = underWhite(theme, theme.accent);
  return (
    <Press
      accessibilityRole="checkbox"
      accessibilityState={{ checked: isPicked }}
      accessibilityLabel={title}
      onPress={onPress}
      style={styles.chat}
    >
      <ChatPicture chat={chat} size={40} />
      <ListTitle size={16} style={styles.title}>
        {title}
      </ListTitle>
      <View
        style={[
          styles.mark,
          isPicked ? { backgroundColor: fill, borderColor: fill } : { borderColor: theme.ink3 },
        ]}
      >
        {isPicked && <Icon name="check" size={15} color={theme.accentInk} width={2.6} />}
      </View>
    </Press>
  );
}

const styles = StyleSheet.create({
  form: { gap: 12, paddingHorizontal: 20, paddingBottom: 4 },
  chat: {
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 20,
    paddingVertical: 6,
  },
  title: { flex: 1, minWidth: 0 },
  mark: {
    width: 24,
    height: 24,
    borderRadius: 12,
    borderWidth: 2,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
