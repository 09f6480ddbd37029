/*
 * Draws the top of a chat's information page as one column: the picture and title, a row of action
 * tiles, the description with its link, and a row for adding members. InfoHeader hands the chat,
 * the rights and the action object down, and the rights decide which parts appear. The components
 * hold no state of their own. A press calls a method of act or opens another screen, and progress
 * comes back in through act.isPhotoSaving and act.ending on the next render.
 */
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { handleLabel } from '@/i18n/text';
import { openChatMute } from '@/lib/mute-target';
import { openChatScreen } from '@/lib/navigation';
import type { AcademyReference, BrandReference, ChatRecord } from '@/lib/records';
import { ChatPicture, listedTitle } from '../../chat-row';
import type { CommunityRights } from '../../common/community-rights';
import { CommunityTitle } from '../../common/CommunityTitle';
import { InfoDescription } from '../../common/InfoDescription';
import { openPage } from '../../common/open-page';
import { openScreen } from '../../common/open-screen';
import { Avatar, columns, Icon, type IconName, Press, Txt } from '../../kit';
import { radius, useTheme } from '../../kit/look/theme';
import { type InfoActions, communityLink } from './use-info-actions';

export interface InfoHeaderProps {
  chat: ChatRecord;
  rights: CommunityRights;
  academy?: AcademyReference;
  act: InfoActions;
}

/** A chat's name and description, with the most used actions. */
export function InfoHeader({ chat, rights, academy, act }: InfoHeaderProps) {
  // The description below is keyed by id and about together, so another chat or an edited text
  // mounts a fresh InfoDescription instead of reusing state kept for the old text. The tiles need
  // only isMember, while the row for adding people needs isJoined and canApprove together.
  const { id, about, handle } = chat;
  // Stands in for the link when rights.canShareLink is false; in that case onLink is undefined
  // too, so the label comes without a share action.
  const name = handleLabel(handle);
  return (
    <View style={[columns.text, styles.header]}>
      <Card {...{ chat, rights, academy, act }} />
      {rights.isMember && <Tiles {...{ chat, rights, act }} />}
      <InfoDescription
        key={`${id} ${about}`}
        about={about}
        link={rights.canShareLink ? communityLink(chat) : name}
        publicLink={rights.canShareLink}
        onLink={rights.canShareLink ? act.share : undefined}
      />
      {rights.isJoined && rights.canApprove && <AddMembers id={id} />}
    </View>
  );
}

/**
 * The same picture element is used in both branches, wrapped in a button only for those with
 * canEditInfo. While a photo is being saved the button is disabled, so a second change can't start
 * from here, and the spinner lies on top of the old picture.
 */
function Card({ chat, rights, academy, act }: InfoHeaderProps) {
  const { brand } = chat;
  const picture = <ChatPicture chat={chat} size={100} />;
  return (
    <View style={styles.card}>
      {rights.canEditInfo ? (
        <Press
          accessibilityLabel={t('chat.info.tapThePhotoAboveToChangeItId')}
          accessibilityState={{ busy: act.isPhotoSaving }}
          disabled={act.isPhotoSaving}
          dim={false}
          onPress={act.changePhoto}
          style={styles.photo}
        >
          {picture}
          {act.isPhotoSaving && <ActivityIndicator color="#fff" style={styles.saving} />}
        </Press>
      ) : (
        picture
      )}
      <CommunityTitle chat={chat} title={listedTitle(chat)} academy={academy} />
      {brand && <CompanyChip {...brand} />}
    </View>
  );
}

/**
 * Receives the fields of chat.brand spread as props, so its parameters have to match
 * BrandReference. The id serves only as the avatar's seed; the page is opened by name and handle.
 */
function CompanyChip({ id, name, avatar, handle }: BrandReference) {
  const theme = useTheme();
  return (
    <Press
      accessibilityLabel={name}
      dim={false}
      onPress={() => openPage('brand', { name, handle })}
      style={[styles.company, { backgroundColor: theme.surface }]}
    >
      <Avatar uri={avatar} name={name} seed={id} size={20} />
      <Txt w="bold" size={13.5} numberOfLines={1} style={styles.text}>
        {name}
      </Txt>
      <Icon name="next" size={16} color={theme.ink3} />
    </Press>
  );
}

/**
 * The mute tile shows the present state in its icon but the next action in its label: a muted chat
 * gets bellOff together with the unmute text. Message and mute are there for everyone who sees the
 * row, voice and leave depend on rights, so two to four tiles share the width.
 */
function Tiles({ chat, rights, act }: Pick<InfoHeaderProps, 'chat' | 'rights' | 'act'>) {
  const { id, muted } = chat;
  return (
    <View style={styles.tiles}>
      <Tile icon="chats" label={t('chatErgonomics.message')} onPress={() => openChatScreen(id)} />
      <Tile
        icon={muted ? 'bellOff' : 'bell'}
        label={t(muted ? 'chatErgonomics.unmute' : 'chatErgonomics.mute')}
        onPress={() => openChatMute(id)}
      />
      {rights.canUseVoice && (
        <Tile icon="mic" label={t('room.voiceRoomId')} onPress={act.openVoice} />
      )}
      {rights.canLeave && (
        <Tile
          danger
          icon="logout"
          label={t('chat.leave')}
          isBusy={act.ending === 'leave'}
          onPress={act.leave}
        />
      )}
    </View>
  );
}

/**
 * Used for the icon and for the spinner that replaces it, so a tile keeps its layout when it
 * becomes busy.
 */
const TILE_ICON = 22;

interface TileProps {
  icon: IconName;
  label: string;
  onPress: () => void;
  danger?: boolean;
  /**
   * Swaps the icon for a spinner and is announced as the busy state; the label stays in place.
   */
  isBusy?: boolean;
}

function Tile({ icon, label, onPress, danger, isBusy = false }: TileProps) {
  const theme = useTheme();
  // One colour for icon, spinner and label, so a danger tile stays in the danger colour while it
  // is busy.
  const colour = danger ? theme.danger : theme.accent;
  return (
    <Press
      accessibilityLabel={label}
      accessibilityState={{ busy: isBusy }}
      onPress={onPress}
      style={[styles.tile, { backgroundColor: theme.surface }]}
    >
      {isBusy ? (
        <ActivityIndicator color={colour} size={TILE_ICON} />
      ) : (
        <Icon name={icon} size={TILE_ICON} color={colour} />
      )}
      <Txt w="bold" size={12.5} color={colour} center numberOfLines={2}>
        {label}
      </Txt>
    </Press>
  );
}

/**
 * Opens the same chat/members screen as the menu's member list; only the add parameter, passed as
 * the string '1', tells the two apart.
 */
function AddMembers({ id }: { id: string }) {
  const theme = useTheme();
  return (
    <Press
      onPress={() => openScreen('chat/members', id, { add: '1' })}
      style={[styles.add, { backgroundColor: theme.surface }]}
    >
      <Icon name="users" color={theme.accent} />
      <Txt size={16} color={theme.accent} style={styles.text}>
        {t('chatErgonomics.addMembers')}
      </Txt>
    </Press>
  );
}

/**
 * The saving layer repeats the photo's radius of 100 so that its dark tint stays round like the
 * picture. In text, flexShrink lets a long company name give way instead of pushing the arrow out
 * of the chip. The tiles use flex 1 with minWidth 0, which keeps them equally wide even when one
 * label is long.
 */
const styles = StyleSheet.create({
  header: { gap: 12, paddingHorizontal: 12, paddingTop: 20, paddingBottom: 12 },
  card: { alignItems: 'center', gap: 6 },
  photo: { borderRadius: 100 },
  saving: {
    ...StyleSheet.absoluteFill,
    borderRadius: 100,
    backgroundColor: 'rgba(0, 0, 0, 0.4)',
  },
  text: { flexShrink: 1 },
  company: {
    minHeight: 44,
    maxWidth: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    borderRadius: 22,
    paddingHorizontal: 14,
    marginTop: 4,
  },
  tiles: { flexDirection: 'row', gap: 8 },
  tile: {
    flex: 1,
    minWidth: 0,
    minHeight: 58,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    borderRadius: radius.l,
    paddingHorizontal: 4,
    paddingVertical: 8,
  },
  add: {
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    borderRadius: radius.l,
    paddingHorizontal: 16,
  },
});
