/*
 * Shows the form for a new group or channel and sends it on request. One state object holds all
 * the entries; the parts of the form receive it together with `change`, which merges their edits
 * into it. The typed link is checked with the server as it changes, and the answer, the name and
 * earlier attempts decide whether the button is enabled. Pressing the button runs `create` from
 * `useCreation`, which sends the form, uploads the photo and opens the new chat.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { ask } from '@/lib/ask';
import { pickAvatar } from '@/lib/avatar';
import { errText } from '@/lib/error-texts';
import { usePlatformStaff } from '@/lib/features';
import { router } from '@/lib/navigation';
import { plainScreen } from '@/lib/screens';
import { toast } from '@/lib/toast';
import { CompanyPicker } from '../../company/CompanyPicker';
import {
  Avatar,
  Button,
  Caption,
  FramedRows,
  Header,
  Icon,
  Input,
  NameNote,
  Press,
  Row,
  RowChoice,
  type RowOption,
  SafeKeyboardScrollView,
  Screen,
  Switch,
  typedHandle,
  underWhite,
  useNameCheck,
} from '../../kit';
import { useAvatarSize, useTheme } from '../../kit/look/theme';
import {
  type CommunityForm,
  EMPTY,
  isComplete,
  LONGEST_ABOUT,
  LONGEST_LINK,
  LONGEST_NAME,
  shortestLink,
  type Visibility,
} from './community-form';
import { useCreation } from './use-creation';

/** Checks whether the link is free. `answer` is null while that is unknown. */
function useLinkState(link: string) {
  const isPlatformAdmin = usePlatformStaff();
  const shortest = shortestLink(isPlatformAdmin);
  // A link below the minimum is replaced by null, so it isn't sent for checking. For example,
  // 'abcd' is passed on for platform staff, whose minimum is 4, but not for others, who need 5
  // characters.
  const answer = useNameCheck(link.length >= shortest ? link : null, (h) =>
    ask('GET /communities/handle-check', { query: { h } }),
  );
  const rules = t(isPlatformAdmin ? 'community.adminHandleRules' : 'community.handleRules');
  // `shortest` and `answer` are what `isComplete` needs as its `LinkState`; `rules` is only for
  // the note below the field.
  return { shortest, answer, rules };
}

/** The space for the note below the link field, which must be visible while typing. */
const NOTE = 80;

/** The form that creates a group or a channel. */
export function NewCommunity() {
  const [form, setForm] = useState(EMPTY);
  // Merges into the latest state rather than the form of this render. That matters for the photo:
  // a name typed or changed before the picker returns would otherwise be overwritten by the older
  // form.
  const change = (part: Partial<CommunityForm>) => setForm((old) => ({ ...old, ...part }));
  // `create` sends the form of the render it belongs to. `wasSent` lets `isComplete` accept a link
  // that an earlier attempt has already used, even if the check now calls it taken.
  const { isCreating, wasSent, create } = useCreation(form);
  const link = useLinkState(form.link);
  const isChannel = form.format === 'channel';
  const parts = { form, change, isCreating };
  // The label says that the link is optional just for private communities, in step with
  // `isComplete`, which accepts an empty link only for them.
  const linkName = t(
    form.visibility === 'private' ? 'community.publicLinkOptionalNew' : 'community.publicLinkNew',
  );
  // Link text passes through `typedHandle` before it is stored, so the field, the check and the
  // request all work with the same converted text.
  return (
    <Screen>
      <Header title={t('chats.newCommunityChats')} />
      <SafeKeyboardScrollView bottomOffset={NOTE} contentContainerStyle={styles.form}>
        <Caption>{t('community.typeNew')}</Caption>
        <FormatChoice {...parts} />

        <View style={styles.name}>
          <Photo {...parts} />
          <Input
            value={form.name}
            onChangeText={(name) => change({ name })}
            placeholder={t(isChannel ? 'community.channelNameNew' : 'community.groupNameNew')}
            maxLength={LONGEST_NAME}
            style={styles.grows}
          />
        </View>
        <FramedRows>
          <Company {...parts} />
          <Row
            icon="signal"
            title={t('chat.signalssettings.signalsCommunityId')}
            sub={t('community.adminsPostSignalsWithEntryPricesStopNew')}
            right={<Switch value={form.signals} onValueChange={(signals) => change({ signals })} />}
          />
        </FramedRows>

        <Caption>{t('academy.aboutNew')}</Caption>
        <Input
          multiline
          value={form.about}
          onChangeText={(about) => change({ about })}
          placeholder={t('chat.info.whatIsThisCommunityAboutId')}
          maxLength={LONGEST_ABOUT}
          style={styles.about}
        />

        <Caption>{t('chat.info.whoCanJoinId')}</Caption>
        <VisibilityChoice {...parts} />

        <Caption>{linkName}</Caption>
        <View style={styles.link}>
          <Input
            ltr
            code
            accessibilityLabel={linkName}
            value={form.link}
            onChangeText={(text) => change({ link: typedHandle(text) })}
            placeholder={t('community.communityNameNew')}
            maxLength={LONGEST_LINK}
          />
          <NameNote rules={link.rules} answer={link.answer} />
        </View>

        <Button
          title={t(isChannel ? 'community.createChannelNew' : 'community.createGroupNew')}
          disabled={!isComplete(form, link, wasSent)}
          loading={isCreating}
          onPress={() => void create()}
        />
      </SafeKeyboardScrollView>
    </Screen>
  );
}

/**
 * What the parts of the form share. They keep no copy of the entries, so each edit must go through
 * `change` to become visible.
 */
interface PartProps {
  form: CommunityForm;
  change: (part: Partial<CommunityForm>) => void;
  /**
   * Locks the choice of format and company while the form is being sent.
   */
  isCreating: boolean;
}

/**
 * The company row below the two options isn't a third format: it leaves the form's values alone
 * and opens another screen. Its `onPress` is taken away during creation, so that the user isn't
 * led off while the request runs.
 */
const FormatChoice = ({ form, change, isCreating }: PartProps) => (
  <FramedRows>
    <RowChoice
      label={t('community.typeNew')}
      options={[
        {
          value: 'group',
          icon: 'users',
          title: t('profile.groupProfile'),
          sub: t('community.allMembersCanSendMessagesAndTalkTogether'),
        },
        {
          value: 'channel',
          icon: 'megaphone',
          title: t('welcome.channelWelcome'),
          sub: t('community.onlyAdminsCanPostMembersReceiveNotificationsNew'),
        },
      ]}
      value={form.format}
      disabled={isCreating}
      onChange={(format) => change({ format })}
    />
    <Row
      icon="building"
      title={t('brand.company')}
      sub={t('brand.companyCreationInfo')}
      onPress={isCreating ? undefined : () => router.push(plainScreen('brand/new'))}
    />
  </FramedRows>
);

/**
 * The base size of the photo. The empty placeholder gets its side from `useAvatarSize`, and half
 * of that side as its radius, which makes it a circle.
 */
const PHOTO = 68;

function Photo({ form, change }: PartProps) {
  const theme = useTheme();
  const side = useAvatarSize(PHOTO);
  const pick = async () => {
    try {
      const photo = await pickAvatar('community');
      // Null means that no photo was picked, and an earlier one stays. Otherwise the form keeps
      // just the local path; the upload needs the id of the community and so comes after its
      // creation.
      if (photo !== null) change({ photo });
    } catch (error) {
      toast(errText(error), 'err');
    }
  };
  return (
    <Press
      accessibilityLabel={t('profile.changePhotoProfile')}
      onPress={() => void pick()}
      style={styles.round}
    >
      {form.photo === null ? (
        <View
          style={[
            styles.photo,
            {
              width: side,
              height: side,
              borderRadius: side / 2,
              backgroundColor: underWhite(theme, theme.accent),
            },
          ]}
        >
          <Icon name="camera" size={26} color={theme.accentInk} />
        </View>
      ) : (
        <Avatar uri={form.photo} name={form.name} size={PHOTO} />
      )}
    </Press>
  );
}

/**
 * The open state of the picker is kept here, since the rest of the form doesn't depend on it.
 * Closing the picker without a choice leaves the company as it was.
 */
function Company({ form, change, isCreating }: PartProps) {
  const [isOpen, setIsOpen] = useState(false);
  // Also serves to clear the choice: null empties the company, closes the picker and brings back
  // the row's text for no company.
  const choose = (company: CommunityForm['company']) => {
    change({ company });
    setIsOpen(false);
  };
  return (
    <>
      <Row
        icon="building"
        title={t('brand.optionalCompany')}
        sub={form.company?.name ?? t('brand.noCompany')}
        onPress={isCreating ? undefined : () => setIsOpen(true)}
      />
      <CompanyPicker
        open={isOpen}
        onClose={() => setIsOpen(false)}
        selected={form.company}
        onSelect={choose}
        onClear={() => choose(null)}
      />
    </>
  );
}

/**
 * A function rather than a constant, so that the texts are looked up at each render and not once
 * when the module loads.
 */
const visibilities = (): RowOption<Visibility>[] => [
  {
    value: 'public',
    title: t('community.publicNew'),
    sub: t('community.appearsInSearchAndAnyoneCanJoinNew'),
  },
  {
    value: 'request',
    title: t('chat.info.adminApprovalId'),
    sub: t('chat.info.appearsInSearchAndYouReceiveAId'),
  },
  { value: 'private', title: t('chat.info.inviteOnlyId'), sub: t('chat.info.hiddenFromSearchId') },
];

/**
 * The choice also affects the link rule. With an empty link, a private community can be created,
 * but switching to public or request disables the button until a link is entered that is long
 * enough and free.
 */
const VisibilityChoice = ({ form, change }: PartProps) => (
  <FramedRows>
    <RowChoice
      label={t('chat.info.whoCanJoinId')}
      options={visibilities()}
      value={form.visibility}
      onChange={(visibility) => change({ visibility })}
    />
  </FramedRows>
);

const styles = StyleSheet.create({
  form: { gap: 10, paddingHorizontal: 16 },
  name: { flexDirection: 'row', alignItems: 'center', gap: 14, marginVertical: 8 },
  grows: { flex: 1, minWidth: 0 },
  round: { borderRadius: 999 },
  photo: { alignItems: 'center', justifyContent: 'center' },
  about: { minHeight: 92, textAlignVertical: 'top' },
  link: { gap: 14, marginBottom: 8 },
});
