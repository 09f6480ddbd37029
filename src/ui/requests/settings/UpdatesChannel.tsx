/*
 * Offers what can be done with a group's updates channel: open or archive it if there is one,
 * create it if not, or just say that it was archived. Creating and archiving are only asked for
 * here; the parent has them confirmed and carried out.
 */
import { t } from '@/i18n';
import { openChatScreen } from '@/lib/navigation';
import { useStore } from '@/lib/store';
import { Row, Section } from '../../kit';
import type { Confirmed } from './use-private-settings';

interface UpdatesChannelProps {
  groupId: string;
  /**
   * Becomes true when this screen archives the channel or the server refuses a new one for that
   * reason. Until then a group without a channel gets the row for creating one.
   */
  isArchived: boolean;
  onChange: (change: Confirmed) => void;
}

/** A group can have only one, even after that is archived. */
export function UpdatesChannel({ groupId, isArchived, onChange }: UpdatesChannelProps) {
  // Undefined for an unknown group and null after archiving: both lead to the second section.
  const channelId = useStore(({ chats }) => chats[groupId]?.updates_channel_id);
  const title = t('privateSettings.updatesChannel');
  if (channelId) {
    return (
      <Section title={title}>
        <Row
          icon="megaphone"
          title={t('privateSettings.openChannel')}
          onPress={() => openChatScreen(channelId)}
        />
        <Row
          danger
          icon="block"
          title={t('privateSettings.archiveChannel')}
          onPress={() => onChange('archive_channel')}
        />
      </Section>
    );
  }
  return (
    <Section title={title}>
      {isArchived ? (
        <Row icon="megaphone" title={t('privateSettings.channelArchived')} />
      ) : (
        <Row
          icon="megaphone"
          title={t('privateSettings.createChannel')}
          onPress={() => onChange('create_channel')}
        />
      )}
    </Section>
  );
}
