import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t, type TextKey } from '@/i18n';
import { localizeDisplayName } from '@/i18n/server';
import { path } from '@/lib/api';
import { ask } from '@/lib/ask';
import { errText } from '@/lib/error-texts';
import type { MemberRecord, Permission } from '@/lib/records';
import { useStore } from '@/lib/store';
import { chatMembers } from '@/lib/store/members';
import {
  goBack,
  Hint,
  IconButton,
  Row,
  SafeScrollView,
  Section,
  SettingsLoadState,
  Switch,
  toast,
  useChange,
  useLoad,
} from '../../kit';
import { useTheme } from '../../theme';
import { CommunityPage } from '../CommunityPage';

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

/** Null for somebody who isn't in the chat any more. */
async function loadAdmin(chatId: string, adminId: string): Promise<MemberRecord | null> {
  const { members } = await chatMembers(chatId); // the whole team is on the first page
  return members.find(({ id }) => id === adminId) ?? null;
}

/** What the admin may do after the edit. A permission that the editor has lost meanwhile stands as it stood. */
const afterEdit = (
  held: readonly Permission[],
  edited: readonly Permission[],
  mine: readonly string[],
): Permission[] => [
  ...held.filter((one) => !mine.includes(one)),
  ...edited.filter((one) => mine.includes(one)),
];

interface AdminPermissionsProps {
  id: string;
  adminId: string;
  /** Of the admin, until the server has said it. */
  name?: string;
}

/** What one admin may do. Nobody gives or takes a permission that they lack themselves. */
export function AdminPermissions({ id, adminId, name }: AdminPermissionsProps) {
  const theme = useTheme();
  const { loaded, reload } = useLoad(JSON.stringify([id, adminId]), () => loadAdmin(id, adminId));
  const admin = loaded.kind === 'ready' ? loaded.value : null;
  const mine = useStore(({ chats }) => chats[id]?.my_perms) ?? [];
  const [edit, setEdit] = useState<{ of: MemberRecord; permissions: Permission[] }>();
  const held = admin?.perms ?? [];
  const permissions = afterEdit(held, edit && edit.of === admin ? edit.permissions : held, mine);

  const [isSaving, change] = useChange();
  const save = () =>
    change(() => ask('PUT', path`/chats/${id}/members/${adminId}/perms`, { perms: permissions }), {
      done: (_, stays) => {
        if (!stays()) return;
        toast(t('chat.admin.permissionsSavedId'));
        goBack();
      },
    });

  return (
    <CommunityPage
      id={id}
      title={t('chat.admin.adminPermissionsId')}
      subtitle={admin ? localizeDisplayName(admin.name) : name}
      may={({ isStaff }, chat) => isStaff && !!chat.my_perms?.includes('add_admins')}
      action={
        <IconButton
          icon="check"
          label={t('academy.manage.saveId')}
          color={theme.barInk}
          disabled={isSaving || !admin}
          onPress={() => void save()}
        />
      }
    >
      {() =>
        admin ? (
          <SafeScrollView>
            <Section>
              {PERMISSIONS.map(([permission, title, explanation]) => {
                const isMine = mine.includes(permission);
                const others = permissions.filter((one) => one !== permission);
                return (
                  <View key={permission} style={!isMine && styles.locked}>
                    <Row
                      title={t(title)}
                      sub={t(explanation)}
                      right={
                        <Switch
                          value={permissions.includes(permission)}
                          disabled={!isMine}
                          onValueChange={(isOn) =>
                            setEdit({
                              of: admin,
                              permissions: isOn ? [...others, permission] : others,
                            })
                          }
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
