/*
 * Shows a sheet of actions for the sender of a message, open for as long as a message is given.
 * One action narrows the chat to that sender and is offered only if their profile can be opened;
 * the other adds them to the hidden senders kept in the preferences for each chat.
 */
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { localizeDisplayName } from '@/i18n/server';
import { setPrefs, usePrefs } from '@/lib/prefs';
import type { MessageRecord, SenderRecord } from '@/lib/records';
import { canOpenUserProfile } from '@/lib/sender-lookup';
import { Sheet, SheetItem, toast, Txt } from '../kit';
import type { SenderScope } from './use-sender-scope';

/** What a member is called here; who hides their identity goes by another name. */
function shownName({ id, name, anon, alias }: SenderRecord): string {
  // With `anon` set, an alias wins. Without an alias the general label replaces the name, except
  // for ids that begin with `anon_`, which keep theirs.
  const isHidden = anon && !id.startsWith('anon_');
  return localizeDisplayName(
    (anon && alias) || (isHidden ? t('chat.info.identityHiddenId') : name),
  );
}

function hideSender(chatId: string, senderId: string): void {
  const { hiddenSenders } = usePrefs.getState();
  // A chat without an entry starts from an empty set, and an id already listed isn't added twice.
  const hidden = new Set(hiddenSenders[chatId]).add(senderId);
  setPrefs({ hiddenSenders: { ...hiddenSenders, [chatId]: [...hidden] } });
  toast(t('chat.theirMessagesAreHiddenForYouYouId'));
}

interface SenderSheetProps {
  chatId: string;
  /** Whose name was tapped. */
  message: MessageRecord | null;
  onClose: () => void;
  onScope: (scope: SenderScope) => void;
}

/** What can be done about the person who wrote a message. */
export function SenderSheet({ chatId, message, onClose, onScope }: SenderSheetProps) {
  if (!message) return null;
  const { sender } = message;
  const closeFirst = (act: () => void) => () => {
    // The action still has its sender after closing, even if `message` becomes null: it was
    // captured in this render.
    onClose();
    act();
  };
  const hasProfile = canOpenUserProfile(sender);
  return (
    <Sheet open onClose={onClose}>
      <Txt w="bold" size={17} accessibilityRole="header" numberOfLines={1} style={styles.name}>
        {shownName(sender)}
      </Txt>
      {hasProfile && (
        <SheetItem
          icon="chats"
          title={t('chat.showOnlyTheirMessagesInThisCommunityId')}
          onPress={closeFirst(() => onScope({ ids: [sender.id], names: [sender.name] }))}
        />
      )}
      <SheetItem
        icon="block"
        title={t('chat.hideTheirMessagesForMeHereId')}
        onPress={closeFirst(() => hideSender(chatId, sender.id))}
      />
    </Sheet>
  );
}

const styles = StyleSheet.create({ name: { paddingHorizontal: 20, paddingVertical: 10 } });
