/*
 * Shows a menu of actions for one member, in the order in which the caller lists them. The caller
 * owns the state: the sheet is open while `member` isn't null, and closing is only requested
 * through onClose. A press hands onClose and the report of the choice to closeThen, and onPick
 * receives the action together with its member.
 */
import { StyleSheet, View } from 'react-native';
import { t, type TextKey } from '@/i18n';
import { localizeDisplayName } from '@/i18n/server';
import { isolateLtr } from '@/i18n/text';
import type { MemberRecord } from '@/lib/records';
import { closeThen, type IconName, Sheet, SheetItem, Txt } from '../../kit';
import type { MemberAction } from './member-actions';

interface MemberSheetProps {
  /** The sheet's member. Null closes it. */
  member: MemberRecord | null;
  actions: readonly MemberAction[];
  onClose: () => void;
  onPick: (action: MemberAction, member: MemberRecord) => void;
}

/**
 * The Record type demands an entry for each MemberAction, so a new action doesn't compile until it
 * has an icon and a title here.
 */
const ITEMS: Record<MemberAction, { icon: IconName; title: TextKey; danger?: boolean }> = {
  profile: { icon: 'user', title: 'chat.viewProfileId' },
  uncoach: { icon: 'grad', title: 'chat.info.removeCoachPermissions' },
  permissions: { icon: 'key', title: 'chat.admin.adminPermissionsId' },
  demote: { icon: 'shield', title: 'chat.info.removeAsAdminId' },
  promote: { icon: 'shield', title: 'chat.info.makeAdminId' },
  unmute: { icon: 'bell', title: 'chat.info.unmuteMemberId' },
  mute: { icon: 'bellOff', title: 'chat.info.muteMemberId' },
  remove: { icon: 'logout', title: 'chat.info.removeMemberTheyCanRejoinId', danger: true },
  ban: { icon: 'block', title: 'chat.info.banFromCommunity', danger: true },
};

export function MemberSheet({ member, actions, onClose, onPick }: MemberSheetProps) {
  const name = member ? localizeDisplayName(member.name) : '';
  return (
    <Sheet open={member !== null} onClose={onClose} accessibilityLabel={name}>
      <View style={styles.person}>
        <Txt w="bold" size={17} numberOfLines={2} accessibilityRole="header">
          {name}
        </Txt>
        {member?.username ? (
          // Names can be copied by others, usernames can't.
          <Txt size={13} dim={3}>
            {isolateLtr(`@${member.username}`)}
          </Txt>
        ) : null}
      </View>
      {member &&
        actions.map((action) => {
          // The title is a translation key that still has to go through t. What remains, the icon
          // and the danger mark, is passed on as it is.
          const { title, ...look } = ITEMS[action];
          // The handler holds the member of this render, so onPick still has it after the caller
          // has set its own to null.
          return (
            <SheetItem
              key={action}
              {...look}
              title={t(title)}
              onPress={() => closeThen(onClose, () => onPick(action, member))}
            />
          );
        })}
    </Sheet>
  );
}

const styles = StyleSheet.create({ person: { paddingHorizontal: 20, paddingVertical: 8 } });
