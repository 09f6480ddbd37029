/*
 * Draws the signed-in user's own page from the account and chats in the store: a coloured head,
 * three tiles, rows of account facts and a list of owned communities. `Profile` starts the photo
 * hook once and hands its function to `Head`, so the avatar and the camera tile share one upload
 * flag. `Head` reads the account from the store itself and needs only that function. The QR button
 * in the head and the QR row call the same function, which builds the link at the moment of the
 * press.
 */
import { StyleSheet, View } from 'react-native';
import { formatNumber, t } from '@/i18n';
import { countLabel, joinFacts, people } from '@/i18n/format';
import { withAt } from '@/i18n/text';
import { SHARE } from '@/lib/api';
import { openChatScreen, router } from '@/lib/navigation';
import { plainScreen } from '@/lib/screens';
import { useStore } from '@/lib/store';
import { openQr } from '../common/open-qr';
import {
  Avatar,
  Icon,
  IconButton,
  type IconName,
  ListTitle,
  Press,
  Row,
  Section,
  Txt,
} from '../kit';
import { useTheme } from '../kit/look/theme';
import { useOpenSaved } from '../shell/use-open-saved';
import { HeadedTab } from '../tabs/HeadedTab';
import { ownedCommunities } from './owned-communities';
import { usePhotoChange } from './use-photo-change';

/**
 * Limits the section of owned communities, but not the count in the row above it. With 11 owned,
 * the row says 11 and the section shows the first 8 in the store's order.
 */
const LISTED = 8;

/**
 * Shared by the edit tile and the bio row, so both lead to the same form.
 */
const editProfile = () => router.push(plainScreen('settings/profile'));

/** Shows a QR code with the link to the user's profile. */
function showQrCode(): void {
  const { name = '', username = '' } = useStore.getState().me ?? {};
  openQr({ url: `${SHARE}/u/${username}`, title: name, sub: `@${username}` });
}

/** The user's own page. */
export function Profile() {
  // May be missing until the account is loaded. The bio and email rows are then drawn with blank
  // titles. Once it is there, an empty bio gets the placeholder text, and an email of exactly ''
  // removes its row.
  const me = useStore((state) => state.me);
  const joined = useStore((state) => state.joinedChatCount);
  // Decides two things below: the text under the "create" row, and whether the section of owned
  // communities appears at all.
  const owned = useStore(ownedCommunities);
  const openSaved = useOpenSaved();
  // The flag only changes the camera tile's title. The tile stays pressable, because the hook
  // itself ignores a press during an upload.
  const [isUploading, changePhoto] = usePhotoChange();
  return (
    <HeadedTab head={<Head onPhoto={() => void changePhoto()} />}>
      <View style={styles.tiles}>
        <Tile
          icon="camera"
          title={t(isUploading ? 'profile.uploadingProfile' : 'profile.changePhotoProfile')}
          onPress={() => void changePhoto()}
        />
        <Tile icon="edit" title={t('profile.editProfileProfile')} onPress={editProfile} />
        <Tile icon="bookmark" title={t('profile.savedProfile')} onPress={() => void openSaved()} />
      </View>
      <Section>
        <Row
          title={me ? me.bio || t('profile.noBioYetProfile') : ''}
          sub={t('profile.bioProfile')}
          chevron={false}
          onPress={editProfile}
        />
        <Row title={withAt(me?.username)} sub={t('settings.username')} />
        {me?.email !== '' && (
          <Row title={me?.email ?? ''} sub={t('profile.onlyYouCanSeeYourEmailAddressProfile')} />
        )}
      </Section>
      <Section>
        <Row
          icon="qr"
          title={t('profile.myQrCodeProfile')}
          sub={t('profile.showYourCodeSoOthersCanScanProfile')}
          onPress={showQrCode}
        />
        <Row
          icon="users"
          title={t('tabs.communities')}
          value={formatNumber(joined)}
          onPress={() => router.navigate('/(tabs)/chats')}
        />
        <Row
          icon="plus"
          title={t('explore.createACommunityExplore')}
          sub={
            owned.length > 0
              ? t('profile.youOwnProfile', { arg1: countLabel(owned.length, 'community') }).trim()
              : t('profile.groupOrChannelProfile')
          }
          onPress={() => router.push('/community/new')}
        />
      </Section>
      {owned.length > 0 && (
        <Section title={t('profile.communitiesIOwnProfile')}>
          {owned.slice(0, LISTED).map((community) => (
            <Owned key={community.id} {...community} />
          ))}
        </Section>
      )}
    </HeadedTab>
  );
}

/**
 * Takes `onPhoto` from the page instead of calling the hook again: a second call would have its
 * own flag, and an upload begun at the tile wouldn't hold back a press on the avatar. The empty
 * `between` view takes the free width and so pushes the two buttons to opposite edges.
 */
function Head({ onPhoto }: { onPhoto: () => void }) {
  const theme = useTheme();
  const me = useStore((state) => state.me);
  return (
    <View style={styles.head}>
      <View style={styles.buttons}>
        <IconButton
          icon="qr"
          label={t('profile.myQrCodeProfile')}
          color={theme.barInk}
          onPress={showQrCode}
        />
        <View style={styles.between} />
        <IconButton
          icon="settings"
          label={t('_layout.settingsLayout')}
          color={theme.barInk}
          onPress={() => router.navigate('/(tabs)/settings')}
        />
      </View>
      <Press
        haptic={false}
        accessibilityLabel={t('profile.changePhotoProfile')}
        onPress={onPhoto}
        style={styles.round}
      >
        <Avatar uri={me?.avatar} name={me?.name || '?'} seed={me?.id} size={104} />
      </Press>
      <View style={styles.names}>
        <Txt
          w="bold"
          size={21}
          color={theme.barInk}
          center
          numberOfLines={3}
          accessibilityRole="header"
          aria-level={1}
        >
          {me?.name}
        </Txt>
        <Txt color={theme.barInk2} center>
          {withAt(me?.username)}
        </Txt>
      </View>
    </View>
  );
}

interface TileProps {
  icon: IconName;
  title: string;
  onPress: () => void;
}

/**
 * The tiles stand in one row and share its width equally through `flex: 1`; `minWidth: 0` lets a
 * long title wrap instead of widening its tile.
 */
function Tile({ icon, title, onPress }: TileProps) {
  const theme = useTheme();
  return (
    <Press
      onPress={onPress}
      style={[styles.tile, { backgroundColor: theme.surface, borderColor: theme.line }]}
    >
      <Icon name={icon} size={22} color={theme.accent} />
      <Txt w="bold" size={12.5} center>
        {title}
      </Txt>
    </Press>
  );
}

/**
 * Derived from the selector's result, so a field that the row needs has to be added to the
 * projection in `ownedCommunities` first.
 */
type OwnedProps = ReturnType<typeof ownedCommunities>[number];

function Owned({ id, title, avatar, format, member_count: count }: OwnedProps) {
  const theme = useTheme();
  // Any format other than 'channel' is named a group.
  const kind = t(format === 'channel' ? 'welcome.channelWelcome' : 'profile.groupProfile');
  return (
    <Press
      dim={false}
      onPress={() => openChatScreen(id)}
      style={[styles.owned, { backgroundColor: theme.surface }]}
    >
      <Avatar uri={avatar} name={title} seed={id} size={42} />
      <View style={styles.texts}>
        <ListTitle w="bold" size={15.5}>
          {title}
        </ListTitle>
        <Txt size={13} dim={3} numberOfLines={1}>
          {joinFacts([kind, people(count, format)])}
        </Txt>
      </View>
    </Press>
  );
}

/**
 * The radius of 999 is far beyond half of the 104-wide avatar, which makes the press area a full
 * circle.
 */
const styles = StyleSheet.create({
  round: { borderRadius: 999 },
  head: { alignItems: 'center', gap: 10, paddingBottom: 20 },
  buttons: { flexDirection: 'row', alignSelf: 'stretch', paddingHorizontal: 8, paddingTop: 4 },
  between: { flex: 1 },
  names: { alignSelf: 'stretch', paddingHorizontal: 20, gap: 2 },
  tiles: { flexDirection: 'row', gap: 8, paddingHorizontal: 16, paddingTop: 16 },
  tile: {
    flex: 1,
    minWidth: 0,
    minHeight: 68,
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 6,
    paddingVertical: 12,
    borderRadius: 14,
    borderWidth: StyleSheet.hairlineWidth,
  },
  owned: {
    minHeight: 58,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 16,
    paddingVertical: 8,
  },
  texts: { flex: 1, minWidth: 0, gap: 1 },
});
