/*
 * Offers what can be done about the sender of a tapped message: show only their messages, hide
 * them, or open their profile. The sheet is open as long as there is a message, so the parent
 * closes it by clearing `message` in `onClose`. Each choice passes through `closing`, which ties
 * its action to the closing of the sheet.
 */
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { personName } from '@/i18n/server';
import type { MessageRecord, SenderRecord } from '@/lib/records';
import { canOpenUserProfile } from '@/lib/sender-lookup';
import { toast } from '@/lib/toast';
import { openScreen } from '../../common/open-screen';
import { closeThen, Sheet, SheetItem, Txt } from '../../kit';
import { hideSender } from './hidden-senders';
import type { SenderScope } from './use-sender-scope';

interface SenderSheetProps {
  chatId: string;
  /** Whose name was tapped. */
  message: MessageRecord | null;
  onClose: () => void;
  onScope: (scope: SenderScope) => void;
}

/** Actions on the sender of a message. */
export const SenderSheet = ({ message, ...rest }: SenderSheetProps) => (
  <Sheet
    open={message !== null}
    onClose={rest.onClose}
    accessibilityLabel={message ? personName(message.sender) : undefined}
  >
    {message && <Choices {...rest} sender={message.sender} />}
  </Sheet>
);

/**
 * The sender takes the place of the nullable message, so the choices are drawn only when there is
 * somebody to act on.
 */
interface ChoicesProps extends Omit<SenderSheetProps, 'message'> {
  sender: SenderRecord;
}

function Choices({ chatId, sender, onClose, onScope }: ChoicesProps) {
  const name = personName(sender);
  // The action keeps the sender it was created with, so it still works if it runs after `message`
  // has become null.
  const closing = (act: () => unknown) => () => closeThen(onClose, act);
  const hide = () => {
    hideSender(chatId, sender.id);
    toast(t('chat.theirMessagesAreHiddenForYouYouId'));
  };
  // Decides on two of the three choices. Showing only one person's messages would collect what
  // somebody with a hidden identity wrote, so it is tied to the profile, as in `isOffered`. Hiding
  // is offered for every sender.
  const hasProfile = canOpenUserProfile(sender);
  return (
    <>
      <Txt w="bold" size={17} accessibilityRole="header" numberOfLines={1} style={styles.name}>
        {name}
      </Txt>
      {hasProfile && (
        <SheetItem
          icon="chats"
          title={t('chat.showOnlyTheirMessagesInThisCommunityId')}
          onPress={closing(() => onScope({ ids: [sender.id], names: [sender.name] }))}
        />
      )}
      <SheetItem
        icon="block"
        title={t('chat.hideTheirMessagesForMeHereId')}
        onPress={closing(hide)}
      />
      {hasProfile && (
        <SheetItem
          icon="user"
          title={t('chat.viewProfileId')}
          onPress={closing(() => openScreen('user', sender.id, { chatId }))}
        />
      )}
    </>
  );
}

const styles = StyleSheet.create({ name: { paddingHorizontal: 20, paddingVertical: 10 } });
