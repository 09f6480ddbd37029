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
  Choice,
  FramedRows,
  Header,
  Icon,
  Input,
  NameNote,
  Press,
  Row,
  SafeKeyboardScrollView,
  Screen,
  Switch,
  typedHandle,
  underWhite,
  useNameCheck,
  walkedByArrows,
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

/** Whether the link can be had; null while that isn't known. */
function useLinkState(link: string) {
  const isPlatformAdmin = usePlatformStaff();
  const shortest = shortestLink(isPlatformAdmin);
  const answer = useNameCheck(link.length >= shortest ? link : null, (h) =>
    ask('GET /communities/handle-check', { query: { h } }),
  );
  const rules = t(isPlatformAdmin ? 'community.adminHandleRules' : 'community.handleRules');
  return { shortest, answer, rules };
}

/** Below the field for the link stands whether it can be had: that is to be seen while typing. */
const NOTE = 80;

/** Where a group or a channel begins. */
export function NewCommunity() {
  const [form, setForm] = useState(EMPTY);
  const change = (part: Partial<CommunityForm>) => setForm((old) => ({ ...old, ...part }));
  const { isCreating, wasSent, create } = useCreation(form);
  const link = useLinkState(form.link);
  const isChannel = form.format === 'channel';
  const parts = { form, change, isCreating };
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

        <Caption>
          {t(
            form.visibility === 'private'
              ? 'community.publicLinkOptionalNew'
              : 'community.publicLinkNew',
          )}
        </Caption>
        <View style={styles.link}>
          <Input
            ltr
            code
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

interface PartProps {
  form: CommunityForm;
  change: (part: Partial<CommunityForm>) => void;
  isCreating: boolean;
}

function FormatChoice({ form, change, isCreating }: PartProps) {
  return (
    <FramedRows {...walkedByArrows} role="radiogroup" aria-label={t('community.typeNew')}>
      <Choice
        icon="users"
        title={t('profile.groupProfile')}
        sub={t('community.allMembersCanSendMessagesAndTalkTogether')}
        isSelected={form.format === 'group'}
        disabled={isCreating}
        onPress={() => change({ format: 'group' })}
      />
      <Choice
        icon="megaphone"
        title={t('welcome.channelWelcome')}
        sub={t('community.onlyAdminsCanPostMembersReceiveNotificationsNew')}
        isSelected={form.format === 'channel'}
        disabled={isCreating}
        onPress={() => change({ format: 'channel' })}
      />
      <Choice
        icon="building"
        title={t('brand.company')}
        sub={t('brand.companyCreationInfo')}
        disabled={isCreating}
        onPress={() => router.push(plainScreen('brand/new'))}
      />
    </FramedRows>
  );
}

const PHOTO = 68;

function Photo({ form, change }: PartProps) {
  const theme = useTheme();
  const side = useAvatarSize(PHOTO);
  const pick = async () => {
    try {
      const photo = await pickAvatar('community');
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

function Company({ form, change, isCreating }: PartProps) {
  const [isOpen, setIsOpen] = useState(false);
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

const VISIBILITIES = [
  ['public', t('community.publicNew'), t('community.appearsInSearchAndAnyoneCanJoinNew')],
  ['request', t('chat.info.adminApprovalId'), t('chat.info.appearsInSearchAndYouReceiveAId')],
  ['private', t('chat.info.inviteOnlyId'), t('chat.info.hiddenFromSearchId')],
] satisfies [Visibility, string, string][];

const VisibilityChoice = ({ form, change }: PartProps) => (
  <FramedRows {...walkedByArrows} role="radiogroup" aria-label={t('chat.info.whoCanJoinId')}>
    {VISIBILITIES.map(([visibility, title, sub]) => (
      <Choice
        key={visibility}
        title={title}
        sub={sub}
        isSelected={form.visibility === visibility}
        onPress={() => change({ visibility })}
      />
    ))}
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
