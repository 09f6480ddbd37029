/*
 * Offers two rows for another user: one toggles the block, the other opens the report form for
 * that user. The profile stays with the parent, which gets a changed copy through `onChange`.
 */
import { t } from '@/i18n';
import { setBlocked } from '@/lib/blocks';
import { router } from '@/lib/navigation';
import type { ProfileAnswer } from '@/lib/records';
import { plainScreen } from '@/lib/screens';
import { toast } from '@/lib/toast';
import { Row, Section, useChange } from '../../kit';

interface ProfileActionsProps {
  profile: ProfileAnswer;
  onChange: (profile: ProfileAnswer) => void;
}

/** The buttons that block and report the user. */
export function ProfileActions({ profile, onChange }: ProfileActionsProps) {
  const [, change] = useChange();
  const { user, blocked } = profile;
  const toggleBlock = () =>
    change(() => setBlocked(user.id, !blocked), {
      // Both steps use `blocked` as it was at the press. From false, the call sends true, the
      // parent gets true and the toast says that the user is blocked.
      done: () => {
        onChange({ ...profile, blocked: !blocked });
        toast(t(blocked ? 'user.userUnblocked' : 'user.userBlockedYouWontSeeTheirMessagesId'));
      },
    });
  return (
    <Section>
      <Row
        icon="block"
        chevron={false}
        danger={!blocked}
        title={t(blocked ? 'settings.unblockBlocked' : 'user.blockId')}
        onPress={() => void toggleBlock()}
      />
      <Row
        danger
        icon="flag"
        title={t('user.reportUserId')}
        onPress={() => router.push(plainScreen('report', { kind: 'user', target: user.id }))}
      />
    </Section>
  );
}
