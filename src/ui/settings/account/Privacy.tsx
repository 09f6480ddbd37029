/*
 * Shows the security and privacy settings and offers to delete the account. Most rows merely open
 * other screens through `ScreensSection`; the search switch and the deletion act here. The switch
 * draws the account record in the store, and a change is sent first and shown once the record has
 * been fetched again. Deletion asks first, then deletes on the server, and signs out on this
 * device last.
 */
import { t } from '@/i18n';
import { ApiError } from '@/lib/api-error';
import { carryOut, insist } from '@/lib/carry-out';
import { logout, refreshMe, useStore } from '@/lib/store';
import {
  Header,
  Hint,
  Row,
  SafeScrollView,
  Screen,
  Section,
  showDialog,
  Switch,
  useChange,
  useLoad,
} from '../../kit';
import { ScreensSection } from '../ScreensSection';

/**
 * Nothing is sent until the second button is pressed.
 */
const askToDelete = () =>
  showDialog(
    t('settings.permanentlyDeleteAccountPrivacy'),
    t('settings.wellDeleteYourNameEmailPhotoAndPrivacy'),
    [
      { text: t('settings.noSettings'), style: 'cancel' },
      {
        text: t('chat.info.deletePermanentlyId'),
        style: 'destructive',
        // The order matters: the server call needs the session that `logout` ends, so signing out
        // first would leave the account undeleted.
        onPress: async () => {
          // A 401 counts as success, because a deleted account's session is no longer accepted. If
          // the first call deleted the account but its answer was lost, a second try gets 401 and
          // must still go on to `logout`. Other errors are thrown again, which skips `logout` and
          // leaves the user signed in.
          await carryOut('DELETE /me', {}).catch((error: unknown) => {
            const isGone = error instanceof ApiError && error.status === 401; // by an earlier call
            if (!isGone) throw error;
          });
          // Reached after a successful deletion or a 401, never after another error.
          await logout('deleted');
        },
      },
    ],
  );

export function Privacy() {
  return (
    <Screen>
      <Header title={t('settings.privacyAndSecuritySettings')} />
      <SafeScrollView>
        <ScreensSection
          title={t('settings.securityPrivacy')}
          entries={[
            {
              icon: 'devices',
              title: t('settings.devicesSettings'),
              sub: t('settings.devicesConnectedToYourAccountSettings'),
              screen: 'settings/sessions',
            },
            {
              icon: 'block',
              title: t('settings.blockedUsersBlocked'),
              sub: t('settings.youWontSeeTheirMessagesInAnyPrivacy'),
              screen: 'settings/blocked',
            },
          ]}
        />
        <Hint>{t('settings.youGetACodeByEmailEachPrivacy')}</Hint>
        <ScreensSection
          title={t('chat.info.privacyId')}
          entries={[
            {
              icon: 'bell',
              title: t('settings.mentionsMentions'),
              sub: t('settings.whoCanMentionYouAndQuietHoursNotifications'),
              screen: 'settings/mentions',
            },
            {
              icon: 'users',
              title: t('settings.invitationsSettings'),
              sub: t('settings.communitiesYouveBeenInvitedToJoinSettings'),
              screen: 'invites',
            },
          ]}
        >
          <Discoverable />
        </ScreensSection>
        <Hint>{t('settings.otherPeopleCantSeeYourEmailYouPrivacy')}</Hint>
        <Section title={t('settings.myAccountPrivacy')}>
          <Row
            danger
            icon="trash"
            title={t('settings.deleteAccountPrivacy')}
            onPress={() => void askToDelete()}
          />
        </Section>
      </SafeScrollView>
    </Screen>
  );
}

/** Shows the account's record, so that after a failed change it still shows what holds. */
function Discoverable() {
  // Only an explicit false turns the switch off. While the account is unknown, or if the field is
  // missing, it shows as on.
  const isFound = useStore(({ me }) => me?.discoverable !== false);
  // Another device may have changed it, or a call whose answer was lost.
  useLoad('account', refreshMe);
  // The switch is disabled while a change runs, so a second tap can't start an opposite change
  // before the first has settled.
  const [isChanging, change] = useChange();
  const save = async (discoverable: boolean) => {
    // If this fails, the refresh below is skipped, the store keeps its value and the switch stays
    // where it was.
    await carryOut('PUT /me/privacy', { body: { discoverable } });
    // The switch follows the store and not the tap, so it moves only once the record has been
    // fetched again. Without this step a saved change would not show.
    await insist(refreshMe);
  };
  return (
    <Row
      icon="search"
      title={t('settings.appearInSearchPrivacy')}
      sub={t(
        isFound
          ? 'settings.peopleCanFindYouByUsernameAndPrivacy'
          : 'settings.hiddenPeopleCantFindYouInSearchPrivacy',
      )}
      right={
        <Switch
          value={isFound}
          disabled={isChanging}
          onValueChange={(isOn) => void change(() => save(isOn))}
        />
      }
    />
  );
}
