/*
 * Shows a chat's information page outside the management mode. The same props feed InfoHeader and,
 * together with a waiting request looked up in a store, infoMenu, which returns the rows for the
 * "more" button. People who have joined get the header on top of the tabs; for others it stands
 * alone in a scroll view. The only state kept here is whether the menu is open.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { t } from '@/i18n';
import { useOwnPrivateRequestsStore } from '@/lib/private-requests';
import type { ChatRecord } from '@/lib/records';
import { listedTitle } from '../../chat-row';
import type { CommunityRights } from '../../common/community-rights';
import { Header, IconButton, PopMenu, SafeScrollView, Screen } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { GroupInfoTabs } from './GroupInfoTabs';
import { infoMenu } from './info-menu';
import { InfoHeader, type InfoHeaderProps } from './InfoHeader';

/** A direct chat and the user's saved messages have their own name as the title. */
function titleOf(chat: ChatRecord, { isCommunity }: CommunityRights): string {
  // Any format other than 'channel', also a missing one, gets the group wording.
  if (!isCommunity) return listedTitle(chat);
  return t(chat.format === 'channel' ? 'chat.channelInfoId' : 'chat.info.groupInformationId');
}

interface ViewModeProps extends InfoHeaderProps {
  /**
   * Called by the pencil button, which is drawn only with rights.canManage.
   */
  onEdit: () => void;
}

/** A chat's card as all its members see it, with their actions. */
export function ViewMode({ onEdit, ...card }: ViewModeProps) {
  const { chat, rights, academy, act } = card;
  const { barInk } = useTheme();
  const [isMenuOpen, setMenuOpen] = useState(false);
  // Finds the first pending request to this chat's team, and only if the user may write to the
  // team at all. Returning the bare id keeps the selected value comparable, so changes to other
  // requests don't look like a change here.
  const requestId = useOwnPrivateRequestsStore(({ requests }) =>
    rights.canWriteToTeam
      ? requests.find((one) => one.parent_chat_id === chat.id && one.status === 'pending')?.id
      : undefined,
  );
  // Built anew on each render, so pin and identity rows show the current flags. An empty result
  // also hides the button that would open it.
  const menu = infoMenu({ chat, rights, academy, requestId }, act);
  const header = <InfoHeader {...card} />;
  return (
    <Screen>
      <Header
        title={titleOf(chat, rights)}
        right={
          <View style={{ flexDirection: 'row' }}>
            {rights.canManage && (
              <IconButton
                icon="edit"
                size={23}
                color={barInk}
                label={t('chatErgonomics.edit')}
                onPress={onEdit}
              />
            )}
            {menu.length > 0 && (
              <IconButton
                icon="more"
                size={23}
                color={barInk}
                label={t('common.moreOptions')}
                onPress={() => setMenuOpen(true)}
              />
            )}
          </View>
        }
      />
      {rights.isJoined ? (
        <GroupInfoTabs id={chat.id} header={header} />
      ) : (
        <SafeScrollView showsVerticalScrollIndicator={false}>{header}</SafeScrollView>
      )}
      <PopMenu open={isMenuOpen} onClose={() => setMenuOpen(false)} items={menu} />
    </Screen>
  );
}
