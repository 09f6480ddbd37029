/*
 * Shows the notification settings: bulk muting by kind of chat, a way to the mention settings, the
 * in-app banner switch and the settings of the system. A `MuteRow` takes its numbers from the
 * chats in the store and, when pressed, hands the ids to `openBulkMute`. It changes no chat
 * itself, and its summary follows the store.
 */
import { useShallow } from 'zustand/react/shallow';
import { t } from '@/i18n';
import { openBulkMute } from '@/lib/mute-target';
import { useStore } from '@/lib/store';
import { openSystemSettings } from '@/platform/system-settings';
import { Header, Hint, type IconName, Row, SafeScrollView, Screen, Section } from '../../kit';
import { PrefSwitch } from '../PrefSwitch';
import { ScreensSection } from '../ScreensSection';
import { chatsOf, type ChatSort, mutedSummary } from './muted-summary';

/** Mutes or unmutes all chats of a kind at once. */
export function NotificationSettings() {
  // The section for the device appears only where the platform provides `openSystemSettings`. If
  // opening fails, the rejection is swallowed here and the user sees no message.
  return (
    <Screen>
      <Header title={t('settings.notificationsSettings')} />
      <SafeScrollView>
        <Section title={t('settings.communityNotificationsNotifications')}>
          <MuteRow
            of="all"
            icon="bellOff"
            title={t('mute.allChats')}
            subject={t('settings.communityNotificationsNotifications')}
          />
          <MuteRow of="groups" icon="users" title={t('chats.groupsChats')} />
          <MuteRow of="channels" icon="megaphone" title={t('chats.channelsChats')} />
        </Section>
        <Hint>{t('settings.chooseNotificationsOnEachCommunitysPageAllNotifications')}</Hint>
        <ScreensSection
          title={t('settings.mentionsMentions')}
          entries={[
            {
              icon: 'bell',
              title: t('settings.mentionSettingsNotifications'),
              sub: t('settings.whoCanMentionYouAndQuietHoursNotifications'),
              screen: 'settings/mentions',
            },
          ]}
        />
        <Section title={t('settings.inAppNotifications')}>
          <PrefSwitch
            pref="inAppToast"
            title={t('settings.showABannerForNewMessagesNotifications')}
            sub={t('settings.whenYouHaveAnotherChatOpenNotifications')}
          />
        </Section>
        {openSystemSettings && (
          <Section title={t('settings.deviceNotifications')}>
            <Row
              title={t('settings.systemNotificationSettingsNotifications')}
              sub={t('settings.soundVibrationAndNotificationAppearanceNotifications')}
              onPress={() => void openSystemSettings?.().catch(() => undefined)}
            />
          </Section>
        )}
      </SafeScrollView>
    </Screen>
  );
}

interface MuteRowProps {
  of: ChatSort;
  icon: IconName;
  title: string;
  /** The subject named in the sheet, if it isn't the title. */
  subject?: string;
}

function MuteRow({ of, icon, title, subject = title }: MuteRowProps) {
  // Twelve chats with three muted give [12, 3]. The selector builds a new array on each run, so
  // `useShallow` compares the two numbers instead. Without it, each result would look like a
  // change.
  const [count, muted] = useStore(
    useShallow(({ chats }) => {
      const list = chatsOf(chats, of);
      return [list.length, list.filter((chat) => chat.muted).length];
    }),
  );
  // Collects the ids when pressed. The row follows only the two counts, so it isn't rendered again
  // when one chat replaces another and the counts stay equal, and ids kept from a render could be
  // out of date.
  const mute = () =>
    openBulkMute(
      chatsOf(useStore.getState().chats, of).map(({ id }) => id),
      subject,
    );
  // With no chats of this kind there is no press handler, so the sheet never opens for an empty
  // list.
  return (
    <Row
      icon={icon}
      title={title}
      sub={mutedSummary(count, muted)}
      onPress={count > 0 ? mute : undefined}
    />
  );
}
