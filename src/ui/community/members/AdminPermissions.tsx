/*
 * Lets somebody who may appoint admins switch the permissions of one team member. The loaded
 * permissions stay untouched, and the user's changes are kept apart as an edit; `afterEdit`
 * combines the two for the switches. Saving loads the person again, applies the same edit to what
 * they hold by then and sends the complete list, so permissions that others changed since the
 * screen was loaded are kept. It ends with a toast and a step back.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t, type TextKey } from '@/i18n';
import { localizeDisplayName } from '@/i18n/server';
import { ApiError } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import { insist } from '@/lib/carry-out';
import { errText } from '@/lib/error-texts';
import type { MemberRecord, Permission } from '@/lib/records';
import { may } from '@/lib/rights';
import { useStore } from '@/lib/store';
import { chatMembers } from '@/lib/store/chats/members';
import { toast } from '@/lib/toast';
import { CommunityPage } from '../../common/CommunityPage';
import {
  goBack,
  Hint,
  IconButton,
  Row,
  SafeScrollView,
  Section,
  SettingsLoadState,
  Switch,
  useFormSaving,
  useLoad,
} from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { rethrowAsLeft } from './has-left';
import { useVisits } from './use-members';

/**
 * In the order on the screen. A permission that isn't listed gets no switch, so it is never edited
 * and stays in the saved list if the admin holds it.
 */
const PERMISSIONS: readonly (readonly [Permission, title: TextKey, explanation: TextKey])[] = [
  ['approve', 'chat.admin.approveMembersId', 'chat.admin.approveJoinRequestsAndAddMembersId'],
  ['ban', 'chat.admin.manageMembersId', 'chat.admin.muteMembersAndBanThemFromJoiningId'],
  ['pin', 'chat.admin.pinMessagesId', 'chat.admin.pinMessagesToTheTopOfTheId'],
  [
    'edit_info',
    'chat.admin.editCommunityInformationId',
    'chat.admin.namePhotoDescriptionAndInviteLinksId',
  ],
  ['post', 'chat.admin.publishing', 'chat.admin.postInTheChannelAndPublishSignalsId'],
  ['delete', 'chat.admin.deleteOtherPeoplesMessagesId', 'chat.admin.deleteAnyMessageForEveryoneId'],
  ['hide', 'chat.admin.hideAndShowMessagesId', 'chat.admin.hideTheContentsOfAMessageOrId'],
  ['add_admins', 'chat.admin.appointAdminsId', 'chat.admin.addAdminsAndSetTheirPermissionsId'],
];

/** Returns null if the person isn't on the team any more. */
async function loadAdmin(chatId: string, adminId: string): Promise<MemberRecord | null> {
  const { members } = await chatMembers(chatId); // the whole team is on the first page
  // The id alone isn't enough: somebody who was demoted can still be found, with the role of a
  // plain member.
  return members.find(({ id, role }) => id === adminId && role !== 'member') ?? null;
}

/** Throws if the person has left the chat, not just its team. */
async function demandMember(chatId: string, { id, username, name }: MemberRecord): Promise<void> {
  // People without a username are searched by name. A search can match several people, so the id
  // decides.
  const { members } = await chatMembers(chatId, { from: 0, search: username || name });
  if (!members.some((member) => member.id === id)) throw new ApiError(404, 'member_left');
}

/** The changed permissions, in the order of the changes. */
type Edit = ReadonlyMap<Permission, boolean>;

/** The admin's permissions after the edit. Any that the editor has lost since stay unchanged. */
function afterEdit(held: readonly Permission[], edit: Edit, mine: readonly string[]): Permission[] {
  // With pin and ban held, ban turned off, post and delete turned on, and only ban and post among
  // `mine`, the edit of delete is ignored. Ban is dropped, pin stays and post is added, which
  // gives pin, post.
  const isEdited = (one: Permission) => edit.has(one) && mine.includes(one);
  const given = [...edit.keys()].filter((one) => edit.get(one) && isEdited(one));
  // Edited permissions leave the held ones first, so one that is held and also turned on isn't
  // listed twice.
  return [...held.filter((one) => !isEdited(one)), ...given];
}

/**
 * One shared map, so an untouched form has the same `edit` object in each render.
 */
const UNTOUCHED: Edit = new Map();

interface AdminPermissionsProps {
  id: string;
  adminId: string;
  /** The admin's name, shown until the server's answer arrives. */
  name?: string;
}

/** One admin's permissions. Nobody can give or take a permission that they lack themselves. */
export function AdminPermissions({ id, adminId, name }: AdminPermissionsProps) {
  const theme = useTheme();
  // The key holds both ids, so a change of either loads anew. As JSON, the pair can't be confused
  // with another, whatever characters the ids contain.
  const { loaded, reload } = useLoad(JSON.stringify([id, adminId]), () => loadAdmin(id, adminId));
  // Null while loading, after a failure and for somebody who is off the team; `loaded` tells these
  // apart further down.
  const admin = loaded.kind === 'ready' ? loaded.value : null;
  const isLoading = loaded.kind === 'loading';
  // Without the chat in the store, the user counts as having no permissions, and all switches are
  // locked.
  const mine = useStore(({ chats }) => chats[id]?.my_perms) ?? [];
  /** Edits are dropped when the user leaves the screen. */
  const visit = useVisits();
  const [edited, setEdited] = useState({ visit, edit: UNTOUCHED });
  // An edit from another visit is passed over by comparison, not cleared afterwards, so it doesn't
  // show even in the first render of a new visit.
  const edit = edited.visit === visit ? edited.edit : UNTOUCHED;
  const permissions = afterEdit(admin?.perms ?? [], edit, mine);
  const turn = (permission: Permission, isOn: boolean) => {
    // Taken out first because a Map leaves an existing key in its old place. Turning on pin, then
    // ban, then turning off pin must give the order ban, pin.
    const others = [...edit].filter(([one]) => one !== permission);
    setEdited({ visit, edit: new Map([...others, [permission, isOn]]) });
  };

  const [isSaving, sendForm] = useFormSaving(edit);
  const save = async (shown: MemberRecord) => {
    // Another admin may have changed other permissions meanwhile.
    const now = await loadAdmin(id, adminId);
    // Off the team, the person is either a plain member again, which is a result with its own text
    // and needs no request, or has left, in which case `demandMember` throws.
    if (!now) {
      await demandMember(id, shown);
      return t('chat.info.isAMemberAgainId', { name: localizeDisplayName(shown.name) });
    }
    // Starts from `now`, not from the permissions on the screen. If another admin has given pin
    // meanwhile and this edit concerns only ban, pin stays in the list that is sent.
    const perms = afterEdit(now.perms ?? [], edit, mine);
    await ask('PUT /chats/:id/members/:uid/perms', { id, uid: adminId, body: { perms } }).catch(
      rethrowAsLeft,
    );
    return t('chat.admin.permissionsSavedId');
  };
  // `insist` gets the whole of `save`, so each call of it begins with a fresh load. Both results,
  // saved or a member again, show their text and leave the screen.
  const finish = (shown: MemberRecord) =>
    sendForm(
      () => insist(() => save(shown)),
      (outcome) => {
        toast(outcome);
        goBack();
      },
    );

  // The subtitle is the loaded name, or the given one while loading; after a failure, or if the
  // person is off the team, there is none. The load state gets a null error as long as the answer
  // is awaited.
  return (
    <CommunityPage
      id={id}
      title={t('chat.admin.adminPermissionsId')}
      subtitle={admin ? localizeDisplayName(admin.name) : isLoading ? name : undefined}
      may={(_, chat) => may(chat, 'add_admins')}
      action={
        <IconButton
          icon="check"
          label={t('academy.manage.saveId')}
          color={theme.barInk}
          disabled={isSaving || !admin}
          onPress={() => admin && finish(admin)}
        />
      }
    >
      {() =>
        admin ? (
          <SafeScrollView>
            <Section ofWords>
              {PERMISSIONS.map(([permission, title, explanation]) => {
                // Permissions that the user lacks are still listed with their present state, but
                // dimmed and locked.
                const isMine = mine.includes(permission);
                return (
                  <View key={permission} style={!isMine && styles.locked}>
                    <Row
                      title={t(title)}
                      sub={t(explanation)}
                      right={
                        <Switch
                          value={permissions.includes(permission)}
                          disabled={!isMine}
                          onValueChange={(isOn) => turn(permission, isOn)}
                        />
                      }
                    />
                  </View>
                );
              })}
            </Section>
            <Hint>{t('chat.admin.theOwnerAlwaysHasAllPermissionsAndId')}</Hint>
          </SafeScrollView>
        ) : (
          <SettingsLoadState
            error={
              loaded.kind === 'failed'
                ? errText(loaded.error)
                : loaded.kind === 'ready'
                  ? t('groupSections.noMembers')
                  : null
            }
            retry={reload}
          />
        )
      }
    </CommunityPage>
  );
}

const styles = StyleSheet.create({ locked: { opacity: 0.4 } });
