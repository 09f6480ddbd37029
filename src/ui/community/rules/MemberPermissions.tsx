/*
 * Shows a community's settings for its members and saves each one as soon as it is changed.
 * `Rules` picks the sections for this chat and viewer, and shares one `useRules` among most of
 * them, so their changes go through one queue. A control hands a small patch to `save`, and the
 * same kind of patch to `isSaving` to learn whether that change is in progress. Ads and banned
 * members have requests of their own.
 */
import { t, type TextKey } from '@/i18n';
import { useAdsInfo } from '@/lib/ads/info';
import { carryOut } from '@/lib/carry-out';
import type { ChatRecord, MemberPermissions as Permissions } from '@/lib/records';
import { type ChatSettingsPatch, patchChat, saveChatSettings, sync } from '@/lib/store';
import { CommunityPage } from '../../common/CommunityPage';
import {
  askFirst,
  goBack,
  GrowIn,
  Hint,
  IconButton,
  Row,
  RowChoice,
  SafeScrollView,
  Section,
  Steps,
  Switch,
  useChanges,
} from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { BannedMembers } from './BannedMembers';
import { autoDeleteSteps, autoLabel, slowLong } from './durations';
import { SlowMode } from './SlowMode';

/** What members may do in a community, and the rules for everybody. */
export const MemberPermissions = ({ id }: { id: string }) => (
  <CommunityPage
    id={id}
    title={t('chat.audit.memberPermissionsId')}
    action={<Done />}
    may={({ canEditInfo }) => canEditInfo}
  >
    {(chat, { isOwner }) => <Rules chat={chat} isOwner={isOwner} />}
  </CommunityPage>
);

/**
 * Only leaves the page: there is nothing left to send, as the controls don't wait for this button.
 */
function Done() {
  const { barInk } = useTheme();
  return (
    <IconButton icon="check" label={t('chatErgonomics.done')} color={barInk} onPress={goBack} />
  );
}

/** The name of a setting and its new value, for `change`. */
function matterOf(setting: ChatSettingsPatch) {
  // Permissions are one level deeper, so they are named by themselves: `{ member_perms: { links:
  // false } }` gives `links` and `false`, and `{ slow_mode: 30 }` gives `slow_mode` and `30`. Two
  // permissions therefore count as separate changes.
  const values = 'member_perms' in setting ? setting.member_perms : setting;
  // Reads only the first entry, so a patch must hold one setting. An empty patch gives empty
  // strings instead of failing.
  const [[of, to] = ['', '']] = Object.entries(values);
  return { of, to: String(to) };
}

/**
 * Each control saves its setting at once, and shows the value in the chat's record. Changes are
 * sent one after another.
 */
function useRules(chatId: string) {
  const [changing, change] = useChanges('in turn');
  return {
    // True only for this very value: while slow mode changes to 30, it is true for 30 and false
    // for 60. This lets a choice mark the option being saved.
    isSaving: (setting: ChatSettingsPatch) => {
      const { of, to } = matterOf(setting);
      return changing.get(of) === to;
    },
    save: (setting: ChatSettingsPatch) =>
      void change(matterOf(setting), () => saveChatSettings(chatId, setting)),
  };
}

interface RuleProps {
  chat: ChatRecord;
  rules: ReturnType<typeof useRules>;
}

/**
 * A channel gets a hint in place of the permissions and slow mode. Content protection, ads and
 * auto-delete are for the owner, ads only if the chat isn't paid, and the banned members need the
 * `ban` permission.
 */
function Rules({ chat, isOwner }: { chat: ChatRecord; isOwner: boolean }) {
  const rules = useRules(chat.id);
  return (
    <SafeScrollView>
      {chat.format === 'channel' ? (
        <Hint>{t('chat.permissions.onlyAdminsCanPostInThisChannelId')}</Hint>
      ) : (
        <WhatMembersDo chat={chat} rules={rules} />
      )}
      {isOwner && <ContentProtection chat={chat} rules={rules} />}
      {isOwner && !chat.paid && <Advertisements chat={chat} />}
      <CustomEmoji chat={chat} rules={rules} />
      <Section title={t('chat.permissions.memberListId')}>
        <RuleSwitch
          title="chat.audit.hideMembersId"
          sub="chat.permissions.membersSeeOnlyAdminsAdminsSeeEveryoneId"
          isOn={!!chat.hide_members}
          setting={(isOn) => ({ hide_members: isOn })}
          rules={rules}
        />
      </Section>
      {isOwner && <AutoDelete chat={chat} rules={rules} />}
      {chat.my_perms?.includes('ban') && <BannedMembers chatId={chat.id} />}
    </SafeScrollView>
  );
}

interface RuleSwitchProps {
  title: TextKey;
  sub?: TextKey;
  isOn: boolean;
  isLocked?: boolean;
  /**
   * Makes the patch for a given position. It is called while drawing too, so it must have no
   * effects.
   */
  setting: (isOn: boolean) => ChatSettingsPatch;
  rules: RuleProps['rules'];
}

/**
 * The switch shows the record's value, so a change in progress is for the opposite one. With
 * `isOn` false, it is disabled while `true` is being saved.
 */
const RuleSwitch = ({ title, sub, isOn, isLocked, setting, rules }: RuleSwitchProps) => (
  <Row
    title={t(title)}
    sub={sub && t(sub)}
    right={
      <Switch
        value={isOn}
        disabled={isLocked || rules.isSaving(setting(!isOn))}
        onValueChange={(isNowOn) => rules.save(setting(isNowOn))}
      />
    }
  />
);

const PERMISSIONS: readonly (readonly [keyof Permissions, title: TextKey, sub?: TextKey])[] = [
  [
    'text',
    'chat.permissions.sendTextMessagesId',
    'chat.permissions.whenOffOnlyAdminsCanWriteMessagesId',
  ],
  ['media', 'chatErgonomics.sendMedia', 'chat.permissions.sendPhotosFilesAndVoiceMessagesId'],
  [
    'invite',
    'chat.permissions.addMembersByUsernameId',
    'chat.permissions.whenOffOnlyAdminsCanAddMembersId',
  ],
  [
    'links',
    'chat.permissions.sendLinksId',
    'chat.permissions.whenOffMessagesWithLinksAreBlockedId',
  ],
  ['polls', 'chat.permissions.createPollsOrQuizzesId'],
];

/** Used if the chat's record has no permissions. */
const USUAL: Permissions = { text: true, media: true, invite: false, links: true, polls: true };

function WhatMembersDo({ chat, rules }: RuleProps) {
  // The fallback replaces a missing record as a whole. A record that only lacks one permission
  // shows that one as off.
  const held = chat.member_perms ?? USUAL;
  // Decides only whether the `invite` row is shown: it is left out for a private chat and for one
  // with an `academy_id`.
  const canBeAddedTo = !chat.academy_id && chat.visibility !== 'private';
  // 0 means off, also when the record has no value.
  const wait = chat.slow_mode ?? 0;
  return (
    <>
      <Section title={t('chat.permissions.whatCanMembersDoId')}>
        {PERMISSIONS.filter(([name]) => name !== 'invite' || canBeAddedTo).map(
          ([name, title, sub]) => (
            <RuleSwitch
              key={name}
              title={title}
              sub={sub}
              isOn={!!held[name]}
              setting={(isOn) => ({ member_perms: { [name]: isOn } })}
              rules={rules}
            />
          ),
        )}
      </Section>
      <Hint>{t('chat.permissions.theseRestrictionsDontApplyToTheOwnerId')}</Hint>
      <Section title={t('chat.audit.slowModeId')}>
        <SlowMode
          value={wait}
          onChange={(seconds) => rules.save({ slow_mode: seconds })}
          isSaving={(seconds) => rules.isSaving({ slow_mode: seconds })}
        />
      </Section>
      <Hint>
        {wait > 0
          ? t('chat.permissions.eachMemberCanSendOneMessageEveryId', { arg1: slowLong(wait) })
          : t('chat.permissions.whenOnMembersMustWaitBeforeSendingId')}
      </Hint>
    </>
  );
}

/**
 * In a paid chat the switch for saving is on and locked, whatever `no_save` holds, so the stored
 * value can't be changed here.
 */
const ContentProtection = ({ chat, rules }: RuleProps) => (
  <>
    <Section title={t('chat.permissions.contentProtectionId')}>
      <RuleSwitch
        title="chat.permissions.blockScreenCaptureId"
        sub="chat.permissions.membersCantTakeScreenshotsOrRecordTheirId"
        isOn={!!chat.no_screenshots}
        setting={(isOn) => ({ no_screenshots: isOn })}
        rules={rules}
      />
      <RuleSwitch
        title="chat.permissions.blockSavingAndSharingId"
        sub="chat.permissions.membersWontSeeOptionsToSaveShareId"
        isOn={!!chat.no_save || !!chat.paid}
        isLocked={!!chat.paid}
        setting={(isOn) => ({ no_save: isOn })}
        rules={rules}
      />
    </Section>
    <Hint>
      {t(
        chat.paid
          ? 'chat.permissions.paidCommunityContentIsAlwaysProtectedSubscribersId'
          : 'chat.permissions.youAndTheAdminsCanStillSaveId',
      )}
    </Hint>
  </>
);

/**
 * Sends its own request instead of a settings patch, and so has its own `useChanges`. The section
 * stays closed until the ads info says that ads are enabled.
 */
function Advertisements({ chat }: { chat: ChatRecord }) {
  const ads = useAdsInfo();
  // Compared with null below, so that a share of 0 is still shown.
  const share = ads?.owner_share_percent;
  const [changing, change] = useChanges();
  const allow = (enabled: boolean) =>
    change('ads', () => carryOut('PUT /chats/:id/ads', { id: chat.id, body: { enabled } }), {
      // The switch reads `ads_on` from the record, so the record is changed first. Without that,
      // the switch would depend on the sync to show the new value.
      done: () => {
        patchChat(chat.id, { ads_on: enabled });
        void sync(true);
      },
    });
  return (
    <GrowIn isOpen={ads?.enabled === true}>
      <Section title={t('chat.permissions.kelvorAdsId')}>
        <Row
          title={t('chat.permissions.allowAdsInThisCommunityId')}
          sub={t('chat.permissions.membersSeeASmallAdCardAtId')}
          right={
            <Switch
              value={!!chat.ads_on}
              disabled={changing.has('ads')}
              onValueChange={(isOn) => void allow(isOn)}
            />
          }
        />
      </Section>
      {share != null && (
        <Hint>
          {t('chat.permissions.yourShareOfEachViewIsAddedId', { owner_share_percent: share })}
        </Hint>
      )}
    </GrowIn>
  );
}

/**
 * The first part is the value saved as `emoji_mode`. `as const` keeps it an exact literal, and the
 * explicit `undefined` gives each entry three parts, so they can all be taken apart alike.
 */
const EMOJI_MODES = [
  ['all', 'chat.permissions.anyEmojiId', 'chat.permissions.includesEmojiUploadedByMembersId'],
  [
    'pack',
    'chat.permissions.kelvorAndCommunityEmojiOnlyId',
    'chat.permissions.emojiYouAddToTheCommunityId',
  ],
  ['none', 'chat.permissions.noCustomEmojiId', undefined],
] as const;

const CustomEmoji = ({ chat, rules }: RuleProps) => (
  <>
    <Section title={t('chat.permissions.customEmojiInMessagesId')}>
      <RowChoice
        actsAtOnce
        label={t('chat.permissions.customEmojiInMessagesId')}
        options={EMOJI_MODES.map(([value, title, sub]) => ({
          value,
          title: t(title),
          sub: sub && t(sub),
        }))}
        value={chat.emoji_mode ?? 'all'}
        isSaving={(mode) => rules.isSaving({ emoji_mode: mode })}
        onChange={(mode) => rules.save({ emoji_mode: mode })}
      />
    </Section>
    <Hint>{t('chat.permissions.stopsMembersFromSendingTheirOwnEmojiId')}</Hint>
  </>
);

function AutoDelete({ chat, rules }: RuleProps) {
  const after = chat.auto_delete ?? 0;
  // Turning it off needs no agreement. Any other step asks first, also when changing from one
  // duration to another. If the answer is no, nothing is saved and the record keeps its value.
  const choose = async (seconds: number) => {
    const isAgreed =
      seconds === 0 ||
      (await askFirst(
        t('chat.audit.autoDeleteId'),
        t('chat.permissions.messagesOlderThanAndTheirAttachmentsWillId', {
          arg1: autoLabel(seconds),
        }),
        { text: t('chat.permissions.turnOnId'), style: 'destructive' },
      ));
    if (isAgreed) rules.save({ auto_delete: seconds });
  };
  // The steps are disabled as a whole while a change to any of them is being saved, unlike slow
  // mode, which is asked about one value at a time.
  return (
    <>
      <Section title={t('chat.permissions.autoDeleteMessagesId')}>
        <Steps
          actsAtOnce
          values={autoDeleteSteps}
          value={after}
          accessibilityLabel={t('chat.permissions.autoDeleteMessagesId')}
          label={autoLabel}
          onChange={(seconds) => void choose(seconds)}
          disabled={autoDeleteSteps.some((seconds) => rules.isSaving({ auto_delete: seconds }))}
        />
      </Section>
      <Hint>
        {after > 0
          ? t('chat.permissions.messagesAreDeletedAfterTheyreSentId', { arg1: autoLabel(after) })
          : t('chat.permissions.offMessagesAreKeptId')}
      </Hint>
    </>
  );
}
