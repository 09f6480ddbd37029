import { t } from '@/i18n';
import { openChatOfSender } from '@/lib/navigation';
import { useStore } from '@/lib/store';
import { Row, Section } from '../../kit';

/** Opens the chat where the user was met, with only their messages. Shown to the chat's members. */
export function TheirMessages({ chatId, userId }: { chatId: string; userId: string }) {
  const chat = useStore(({ chats }) => chats[chatId]);
  if (!chat?.role || chat.kind === 'saved') return null;
  return (
    <Section>
      <Row
        icon="chats"
        title={t(chat.format === 'group' ? 'user.messagesInThisGroup' : 'user.messagesInThisChat')}
        onPress={() => openChatOfSender(chatId, userId)}
      />
    </Section>
  );
}
