/*
 * Shows the reduced information page for a chat that hangs on a group, either a private support
 * chat or an updates channel. It offers the parent group, the shared media, the notification
 * setting and, where allowed, a new name. RestrictedChatInfo decides whether renaming is possible
 * and opens RenameSheet, which edits a private draft and saves it through saveProfile. The page
 * itself shows the name from the chat record, so a new name appears once that record has changed.
 */
import { useState } from 'react';
import { t } from '@/i18n';
import { chatTitle, localizeDisplayName } from '@/i18n/server';
import { openChatMute } from '@/lib/mute-target';
import { openChatScreen } from '@/lib/navigation';
import type { ChatRecord } from '@/lib/records';
import { may } from '@/lib/rights';
import { useStore } from '@/lib/store';
import { openScreen } from '../../common/open-screen';
import {
  Button,
  Header,
  Input,
  Row,
  SafeScrollView,
  Screen,
  Section,
  Sheet,
  Txt,
  useChange,
} from '../../kit';
import { saveProfile } from './save-profile';

/** A private chat is named after the other person, unless it has a title other than the group's. */
function nameOf(chat: ChatRecord): string {
  // Example: with a peer, a chat titled "Trading" under a parent titled "Trading" shows the peer's
  // name, while one titled "Questions" keeps its title. Without a peer the title is returned as it
  // is.
  const title = chatTitle(chat);
  const { peer, parent } = chat.support ?? {};
  return peer && (!title || title === parent?.title) ? localizeDisplayName(peer.name) : title;
}

/** For a private chat with a group's team or a group's updates channel, which belong to it. */
export function RestrictedChatInfo({ chat }: { chat: ChatRecord }) {
  const { id, kind, muted, role, support } = chat;
  // The parent named in support wins over the chat's own; if neither exists, the row for the group
  // is left out.
  const parent = support?.parent ?? chat.parent;
  // Having the parent in the store is not enough, the user must also hold a role there. Otherwise
  // the row still names the group, but gets no onPress.
  const isInParent = useStore(({ chats }) => !!chats[parent?.id ?? '']?.role);
  const [isRenaming, setRenaming] = useState(false);
  // A support chat can't be renamed here by anyone, not even its owner. The sheet's open state is
  // combined with this value as well, so it closes if the right is lost while someone is typing.
  const canRename = kind !== 'support' && (role === 'owner' || may(chat, 'edit_info'));
  return (
    <Screen>
      <Header
        title={t(
          kind === 'support' ? 'privateSettings.temporaryChat' : 'privateSettings.updatesChannel',
        )}
      />
      <SafeScrollView>
        <Section>
          <Row title={nameOf(chat)} />
          {parent && (
            <Row
              icon="users"
              title={parent.title}
              onPress={isInParent ? () => openChatScreen(parent.id) : undefined}
            />
          )}
          <Row
            icon="image"
            title={t('chat.info.mediaId')}
            onPress={() => openScreen('chat/files', id, { tab: 'media' })}
          />
          <Row
            icon={muted ? 'bellOff' : 'bell'}
            title={t('settings.notificationsSettings')}
            sub={t(muted ? 'chat.info.mutedId' : 'settings.notificationsOnNotifications')}
            onPress={() => openChatMute(id)}
          />
          {canRename && (
            <Row
              icon="edit"
              title={t('privateSettings.renameChannel')}
              onPress={() => setRenaming(true)}
            />
          )}
        </Section>
      </SafeScrollView>
      <RenameSheet chat={chat} open={isRenaming && canRename} onClose={() => setRenaming(false)} />
    </Screen>
  );
}

/**
 * Same limit as for the title in ManageMode; the two constants are separate and have to be changed
 * together.
 */
const LONGEST_TITLE = 60;

interface RenameSheetProps {
  chat: ChatRecord;
  open: boolean;
  onClose: () => void;
}

/**
 * While a save runs, the sheet is locked, the field is read-only and cancelling is disabled, so
 * the draft can't change or vanish under the request.
 */
function RenameSheet({ chat, open, onClose }: RenameSheetProps) {
  const [draft, setDraft] = useState('');
  const [wasOpen, setWasOpen] = useState(false);
  // Runs during render, on the change from closed to open, and copies the current title into the
  // draft before anything is drawn; an effect would first show the old draft. Setting wasOpen
  // makes the condition false on the repeated render, without which this would loop. A title that
  // changes elsewhere while the sheet is open doesn't overwrite what the user has typed.
  if (open !== wasOpen) {
    setWasOpen(open);
    if (open) setDraft(chat.title);
  }
  const [isSaving, change] = useChange();
  // The trimmed text is what gets checked and saved: "  News " is stored as "News", and a draft of
  // spaces counts as empty.
  const title = draft.trim();
  // Reached from the save button and from the keyboard's submit key. The button is disabled for an
  // empty title but the key is not, so the check is needed here too. Closing is handed to change
  // as its done callback and doesn't happen at the press.
  const rename = () => {
    if (!title) return;
    void change(() => saveProfile(chat.id, { title }), { done: onClose });
  };
  const name = t('privateSettings.renameChannel');
  return (
    <Sheet
      keyboardAware
      open={open}
      locked={isSaving}
      onClose={onClose}
      accessibilityLabel={name}
      bodyStyle={{ gap: 12, paddingHorizontal: 16, paddingBottom: 12 }}
      footer={
        <>
          <Button
            title={t('academy.manage.saveId')}
            loading={isSaving}
            disabled={!title}
            onPress={rename}
          />
          <Button
            kind="secondary"
            title={t('common.cancel')}
            disabled={isSaving}
            onPress={onClose}
          />
        </>
      }
    >
      <Txt w="bold" size={19} accessibilityRole="header">
        {name}
      </Txt>
      <Input
        value={draft}
        onChangeText={setDraft}
        accessibilityLabel={name}
        maxLength={LONGEST_TITLE}
        editable={!isSaving}
        onSubmitEditing={rename}
      />
    </Sheet>
  );
}
