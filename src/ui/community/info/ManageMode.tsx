/*
 * Puts a community's settings on one scrolling screen: the editable profile, the group type, the
 * sections for staff, content and communication, the join requests, and then safety, business and
 * the danger zone. ManageMode keeps back form and requests and spreads the remaining props over
 * the sections, which choose their own rows from the rights. Title and description are collected
 * in the form's draft and saved by the check button in the header. Photo changes and the other
 * actions run through act, independently of that draft.
 */
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import type { AcademyReference, ChatRecord } from '@/lib/records';
import { ChatPicture } from '../../chat-row';
import type { CommunityRights } from '../../common/community-rights';
import {
  Header,
  IconButton,
  Input,
  Row,
  RowCard,
  SafeKeyboardScrollView,
  Screen,
  Section,
} from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { GroupType } from './GroupType';
import { JoinRequestList } from './JoinRequestList';
import { Business, Communication, Content, DangerZone, Safety, Staff } from './manage-sections';
import type { InfoActions } from './use-info-actions';
import type { JoinRequests } from './use-join-requests';
import type { ProfileForm } from './use-profile-form';

/**
 * The sections in manage-sections take these props as well. They import this interface as a type
 * only, so the two modules don't depend on each other in a circle at run time.
 */
export interface ManageProps {
  chat: ChatRecord;
  rights: CommunityRights;
  academy?: AcademyReference;
  act: InfoActions;
}

/**
 * The form and the requests are needed by ManageMode itself and are not passed on to the general
 * sections.
 */
interface ManageModeProps extends ManageProps {
  form: ProfileForm;
  requests: JoinRequests;
}

/** All settings of a community that the user may change. "Back" leads to its card. */
export function ManageMode({ form, requests, ...props }: ManageModeProps) {
  // The check button and the profile fields share the canEditProfile condition, so there is no
  // save button without something to edit. A failed load of the requests adds a retry row above
  // the list but doesn't replace it, so requests that are already there remain usable. Whether the
  // list shows course registration depends on chat.academy_id, not on chat.course.
  const { chat, rights } = props;
  const { barInk } = useTheme();
  return (
    <Screen>
      <Header
        title={t('chatErgonomics.edit')}
        right={
          rights.canEditProfile && (
            <IconButton
              icon="check"
              size={23}
              color={barInk}
              label={t('academy.manage.saveId')}
              accessibilityState={{ busy: form.isSaving }}
              disabled={form.isSaving}
              onPress={form.save}
            />
          )
        }
      />
      <SafeKeyboardScrollView>
        {rights.canEditProfile && <Profile {...props} form={form} />}
        {rights.canEditProfile && rights.isCommunity && <GroupType chat={chat} />}
        <Staff {...props} />
        <Content {...props} />
        <Communication {...props} />
        {requests.error !== null && (
          <Section>
            <Row
              icon="history"
              title={t('features.retryRequests')}
              sub={requests.error}
              onPress={requests.reload}
            />
          </Section>
        )}
        <JoinRequestList {...requests} isCourse={!!chat.academy_id} />
        <Safety {...props} />
        <Business {...props} />
        <DangerZone {...props} />
      </SafeKeyboardScrollView>
    </Screen>
  );
}

/**
 * Enforced by the input itself through maxLength, so a longer title can't be typed or pasted.
 */
const LONGEST_TITLE = 60;
const LONGEST_ABOUT = 300;

/**
 * Each field writes only its own part of the draft: typing a title calls write with just title and
 * leaves about to the form. The draft may still be missing, hence the optional access. The photo
 * row calls act.changePhoto directly, so a new photo neither waits for the check button nor is
 * part of what form.save is asked to store.
 */
function Profile({ chat, act, form }: ManageProps & { form: ProfileForm }) {
  const theme = useTheme();
  const { draft, write } = form;
  return (
    <RowCard>
      <View style={styles.name}>
        <ChatPicture chat={chat} size={64} />
        <Input
          value={draft?.title}
          onChangeText={(title) => write({ title })}
          placeholder={t('chat.info.communityNameId')}
          maxLength={LONGEST_TITLE}
          style={styles.title}
        />
      </View>
      <Row
        icon="camera"
        tint={theme.accent}
        title={t('chatErgonomics.newPhoto')}
        chevron={false}
        right={act.isPhotoSaving && <ActivityIndicator color={theme.accent} />}
        accessibilityState={{ busy: act.isPhotoSaving }}
        onPress={act.changePhoto}
      />
      <View style={styles.field}>
        <Input
          multiline
          value={draft?.about}
          onChangeText={(about) => write({ about })}
          placeholder={t('chat.info.whatIsThisCommunityAboutId')}
          accessibilityLabel={t('chatErgonomics.description')}
          maxLength={LONGEST_ABOUT}
          style={styles.about}
        />
      </View>
    </RowCard>
  );
}

/**
 * On Android a multiline input centres its text vertically by default; textAlignVertical makes the
 * description start at the top of its 100 high box.
 */
const styles = StyleSheet.create({
  name: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 12 },
  title: { flex: 1, minWidth: 0 },
  field: { padding: 12 },
  about: { minHeight: 100, textAlignVertical: 'top' },
});
