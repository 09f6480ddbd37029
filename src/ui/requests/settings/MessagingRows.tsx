/*
 * Draws two switches and a choice of recipients from a settings record. It keeps no copy of the
 * values: a press becomes a change of one field for the parent, and the rows move when a new
 * record comes down. Only turning the temporary chat off takes another way, through
 * `onDisableChat`. While a change is running, all the controls are disabled.
 */
import { t, type TextKey } from '@/i18n';
import type { PrivateSettingsRecord } from '@/lib/records';
import { Row, RowChoice, Section, Switch } from '../../kit';
import type { SettingChange } from './changes';

/**
 * The title and the help text of each recipient, in that order. The type demands an entry for
 * every value of `private_to`; the order on the screen comes from the list of options below.
 */
const RECIPIENTS: Record<PrivateSettingsRecord['private_to'], readonly [TextKey, TextKey]> = {
  staff: ['privateSettings.staff', 'privateSettings.staffHelp'],
  coaches: ['privateSettings.coaches', 'privateSettings.coachesHelp'],
};

interface MessagingRowsProps {
  settings: PrivateSettingsRecord;
  isBusy: boolean;
  /**
   * The record stores switches as numbers, so turning private messages off gives `{ private_msg: 0
   * }`.
   */
  onChange: (change: SettingChange) => void;
  /** Asks first, because open chats would close. */
  onDisableChat: () => void;
}

/** How members can write to the team in private, and to whom. Shows the server's latest answer. */
export const MessagingRows = ({
  settings,
  isBusy,
  onChange,
  onDisableChat,
}: MessagingRowsProps) => (
  <>
    <Section>
      <Row
        title={t('privateSettings.temporaryChat')}
        sub={t('privateSettings.temporaryChatHelp')}
        right={
          <Switch
            value={Boolean(settings.private_chat)}
            disabled={isBusy}
            onValueChange={(isOn) => (isOn ? onChange({ private_chat: 1 }) : onDisableChat())}
          />
        }
      />
      <Row
        title={t('privateSettings.privateMessage')}
        sub={t('privateSettings.privateMessageHelp')}
        right={
          <Switch
            value={Boolean(settings.private_msg)}
            disabled={isBusy}
            onValueChange={(isOn) => onChange({ private_msg: isOn ? 1 : 0 })}
          />
        }
      />
    </Section>
    <Section title={t('privateSettings.recipientTitle')}>
      <RowChoice
        actsAtOnce
        label={t('privateSettings.recipientTitle')}
        options={(['staff', 'coaches'] as const).map((value) => {
          const [title, help] = RECIPIENTS[value];
          return { value, title: t(title), sub: t(help) };
        })}
        value={settings.private_to}
        disabled={isBusy}
        onChange={(recipients) => {
          // Choosing the current recipient again sends nothing.
          if (recipients !== settings.private_to) onChange({ private_to: recipients });
        }}
      />
    </Section>
  </>
);
