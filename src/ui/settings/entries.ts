/** The rows of the settings tab. */
import { languagePreference, t, tDynamic } from '@/i18n';
import { percentage } from '@/i18n/format';
import { OFFICIAL_CHAT } from '@/lib/brand';
import { useEarningsAccess, useFeature } from '@/lib/features';
import { openChatScreen } from '@/lib/navigation';
import type { AcademyMembershipRecord } from '@/lib/records';
import { useStore } from '@/lib/store';
import { openSystemSettings } from '@/platform/system-settings';
import { openScreen } from '../common/open-screen';
import { useInterfaceFontPercent } from '../kit/look/theme';
import { useOpenSaved } from '../shell/use-open-saved';
import type { Entry } from './ScreensSection';

/** Rows about the device and the account. */
export function useAccountEntries(): (Entry | false)[] {
  // Shown as the value of the text size row. Like the flag below, it comes from a hook, so this
  // function may only be called while a component or another hook renders, and not under a
  // condition.
  const fontPercent = useInterfaceFontPercent();
  // Governs just the row for linked devices. The screens behind it check the same feature
  // themselves, so a link that leads straight to one of them still ends in the notice that linking
  // is unavailable.
  const linksDevices = useFeature('device_linking');
  // The order here is the order of the result. A row whose feature is off leaves `false` in its
  // place, so the length stays the same and whoever uses the list has to skip such entries. The
  // texts are looked up at each call, not once when the module loads. The language's name comes
  // from a key built at run time: a preference of "en" gives `language.en`, so each possible
  // preference needs a text under such a key.
  return [
    {
      icon: 'globe',
      title: t('settings.language'),
      value: tDynamic(`language.${languagePreference}`),
      screen: 'settings/language',
    },
    {
      icon: 'textSize',
      title: t('fontSize.title'),
      value: percentage(fontPercent),
      screen: 'settings/font-size',
    },
    {
      icon: 'user',
      title: t('settings.account'),
      sub: t('settings.nameUsernameAndBioSettings'),
      screen: 'settings/profile',
    },
    { icon: 'mail', title: t('emailAccounts.title'), screen: 'settings/emails' },
    {
      icon: 'chats',
      title: t('settings.chatSettingsSettings'),
      sub: t('settings.fontSizeWallpaperAndDarkModeSettings'),
      screen: 'settings/chat',
    },
    {
      icon: 'lock',
      title: t('settings.privacyAndSecuritySettings'),
      sub: t('settings.searchVisibilityBlockedUsersAndDevicesSettings'),
      screen: 'settings/privacy',
    },
    {
      icon: 'bell',
      title: t('settings.notificationsSettings'),
      sub: t('settings.alertsAndMentionsSettings'),
      screen: 'settings/notifications',
    },
    {
      icon: 'chart',
      title: t('settings.dataAndStorageSettings'),
      sub: t('settings.automaticSavingStorageAndBatterySettings'),
      screen: 'settings/data',
    },
    {
      icon: 'folder',
      title: t('chats.chatFoldersChats'),
      sub: t('settings.organizeYourCommunitiesIntoFoldersSettings'),
      screen: 'settings/folders',
    },
    {
      icon: 'devices',
      title: t('settings.devicesSettings'),
      sub: t('settings.devicesConnectedToYourAccountSettings'),
      screen: 'settings/sessions',
    },
    linksDevices && {
      icon: 'devices',
      title: t('deviceLink.title'),
      screen: 'settings/linked-devices',
    },
    { icon: 'shield', title: t('security.managedGroups'), screen: 'settings/security' },
  ];
}

/** Rows about what the user saves, creates, earns and spends. */
export function useOwnEntries(): (Entry | false)[] {
  // Fetched here although it is needed only on a press, because a hook can't be called from within
  // the press handler.
  const openSaved = useOpenSaved();
  // Changes only the title of the earnings row, which mentions withdrawals if payments are on. It
  // neither adds nor removes a row: the wallet is listed in both cases.
  const hasPayments = useFeature('payments');
  // Decides whether the earnings row exists at all. With access but without payments, the row has
  // the plain title; without access it is missing, whatever the payments flag says.
  const hasEarnings = useEarningsAccess();
  // Governs the row for advertising alone. The staff's row for reviewing ads is in another list
  // and doesn't depend on it.
  const hasAds = useFeature('ads');
  // Entries come in two kinds: those with `screen` name their destination, and those with
  // `onPress` run code instead. Saved messages are of the second kind. As in the account rows,
  // `false` marks a row that doesn't apply.
  return [
    {
      icon: 'bookmark',
      title: t('chats.savedMessagesChats'),
      // The press handler returns nothing, so the result of opening is dropped on purpose with
      // `void`.
      onPress: () => void openSaved(),
    },
    {
      icon: 'plus',
      title: t('explore.createACommunityExplore'),
      sub: t('profile.groupOrChannelProfile'),
      screen: 'community/new',
    },
    { icon: 'users', title: t('brand.companies'), screen: 'settings/companies' },
    {
      icon: 'chart',
      title: t('settings.walletSettings'),
      sub: t('settings.balanceForStorageCoursesAndTheSupportSettings'),
      screen: 'wallet',
    },
    hasEarnings && {
      icon: 'chart',
      title: t(hasPayments ? 'settings.myEarningsAndWithdrawalsSettings' : 'features.earnings'),
      sub: t('settings.earningsFromYourPaidCommunitiesSettings'),
      screen: 'earnings',
    },
    hasAds && {
      icon: 'megaphone',
      title: t('settings.advertiseOnKelvorSettings'),
      sub: t('settings.promoteYourCommunityInOtherChannelsSettings'),
      screen: 'ads',
    },
    {
      icon: 'verified',
      title: t('settings.verifyMyAccountsSettings'),
      sub: t('settings.getAccessToOfficialCommunitiesSettings'),
      screen: 'verify',
    },
    {
      icon: 'users',
      title: t('settings.invitationsSettings'),
      sub: t('settings.communitiesYouveBeenInvitedToJoinSettings'),
      screen: 'invites',
    },
  ];
}

/** Opens the management for an academy's owner, and its page for its instructors. */
export const academyEntry = ({
  id,
  name,
  handle,
  role,
  nickname,
}: AcademyMembershipRecord): Entry => ({
  icon: 'academy',
  title: name,
  ...(role === 'owner'
    ? { sub: t('settings.ownerSettings'), screen: 'academy/manage', id }
    : { sub: t('settings.instructorAsSettings', { nickname }), screen: 'academy', id: handle }),
});

/** Rows for the platform's staff. */
export const administrationEntries = (): Entry[] => [
  { icon: 'plus', title: t('brand.create'), screen: 'admin/brand/new' },
  {
    icon: 'shield',
    title: t('settings.manageVerificationSettings'),
    sub: t('settings.platformsAndReviewRequestsSettings'),
    screen: 'admin/verify',
  },
  {
    icon: 'alert',
    title: t('settings.reportsSettings'),
    sub: t('settings.allReportsInTheAppSettings'),
    screen: 'admin/reports',
  },
  { icon: 'settings', title: t('settings.pricingSettings'), screen: 'admin/pricing' },
  { icon: 'settings', title: t('features.title'), screen: 'admin/features' },
  { icon: 'folder', title: t('storage.title'), screen: 'admin/storage' },
  {
    icon: 'chart',
    title: t('settings.earningsAndWithdrawalsSettings'),
    sub: t('settings.withdrawalRequestsVerificationAndPendingPaymentsSettings'),
    screen: 'admin/money',
  },
  {
    icon: 'search',
    title: t('settings.searchAllCommunitiesSettings'),
    sub: t('settings.findContentThatViolatesTheRulesBySettings'),
    screen: 'admin/search',
  },
  { icon: 'shield', title: t('security.platformLog'), screen: 'admin/devices' },
  { icon: 'devices', title: t('deviceLink.changeAdmin'), screen: 'admin/device-changes' },
  { icon: 'shield', title: t('deviceLink.rules'), screen: 'admin/capture-programs' },
  {
    icon: 'megaphone',
    title: t('settings.adsSettings'),
    sub: t('settings.reviewAdsSubmittedByAdvertisersSettings'),
    screen: 'admin/ads',
  },
  {
    icon: 'poll',
    title: t('settings.statisticsSettings'),
    sub: t('settings.usersOnlineGroupsAndChannelsSettings'),
    screen: 'admin/stats',
  },
];

/**
 * Calls no hooks, unlike the lists for the account and the user's own things, so it can be called
 * outside rendering too. The store is read only when a row is pressed, which means that changes in
 * it don't need to rebuild these rows.
 */
export const helpEntries = (): (Entry | false)[] => [
  {
    icon: 'megaphone',
    title: t('settings.officialKelvorChannelSettings'),
    sub: t('settings.updatesAndNewFeaturesSettings'),
    // Looks up the membership at the moment of the press. If the user joins or leaves the channel
    // after the row was drawn, the press still takes the right way.
    onPress: () => {
      // A chat may be in the store without a role, so its presence alone isn't enough. With a
      // role, the chat itself opens. With no role, or with no such chat at all, the optional
      // access gives a falsy value and the channel's `group` screen opens instead.
      if (useStore.getState().chats[OFFICIAL_CHAT]?.role) openChatScreen(OFFICIAL_CHAT);
      else openScreen('group', OFFICIAL_CHAT);
    },
  },
  {
    icon: 'doc',
    title: t('settings.termsOfUseAndPrivacyPolicySettings'),
    screen: 'terms',
  },
  openSystemSettings !== null && {
    icon: 'settings',
    title: t('settings.appSettingsOnThisDeviceSettings'),
    sub: t('settings.permissionsAndSystemNotificationsSettings'),
    // The row exists only where the platform offers this function; elsewhere the check above turns
    // it into `false`. If it were null here, the optional call would skip the rest of the chain,
    // including `catch`. A failure to open the settings is swallowed: the user stays where they
    // are and sees no message, and no unhandled rejection is left behind.
    onPress: () => void openSystemSettings?.().catch(() => undefined),
  },
];
