/*
 * Loads a user's profile by id and shows it with the chats in common and the block and report
 * rows. `UserProfile` chooses between the loaded page, an "unavailable" text and the waiting or
 * failed state, while the inner `Profile` draws the loaded answer. A changed block travels back up
 * through `onChange` to `show`, so the page continues with the changed profile.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { localizeDisplayName } from '@/i18n/server';
import { isDenied } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import type { ProfileAnswer } from '@/lib/records';
import { canOpenUserProfile } from '@/lib/sender-lookup';
import { useStore } from '@/lib/store';
import { InfoDescription } from '../../common/InfoDescription';
import {
  Avatar,
  Empty,
  Header,
  RiseIn,
  SafeScrollView,
  Screen,
  ScreenAwaited,
  Txt,
  useErrorNotice,
  useLoad,
  usePageTitle,
} from '../../kit';
import { ProfileActions } from './ProfileActions';
import { SharedChats } from './SharedChats';
import { TheirMessages } from './TheirMessages';

export interface UserProfileProps {
  id: string;
  /** The chat where the user was met. */
  chatId?: string;
}

/** Another user's public profile, and the actions for it. */
export function UserProfile({ id, chatId }: UserProfileProps) {
  // For an id without a profile, null replaces the load key, and the page says "unavailable"
  // instead of waiting for an answer.
  const hasProfile = canOpenUserProfile({ id });
  const { loaded, reload, show } = useLoad(hasProfile ? id : null, () =>
    ask('GET /users/:id', { id }),
  );
  // Only a denial counts as a refusal. Any other failure leaves this undefined and reaches
  // `ScreenAwaited`, which is given `reload` for another try.
  const refusal = loaded.kind === 'failed' && isDenied(loaded.error) ? loaded.error : undefined;
  useErrorNotice(refusal);
  return (
    <Screen>
      <Header />
      {loaded.kind === 'ready' ? (
        <Profile profile={loaded.value} chatId={chatId} onChange={show} />
      ) : !hasProfile || refusal !== undefined ? (
        <Empty icon="user" title={t('user.profileUnavailable')} />
      ) : (
        <ScreenAwaited loaded={loaded} retry={reload} />
      )}
    </Screen>
  );
}

interface ProfileProps {
  profile: ProfileAnswer;
  chatId?: string;
  onChange: (profile: ProfileAnswer) => void;
}

function Profile({ profile, chatId, onChange }: ProfileProps) {
  const { user, shared } = profile;
  // Hides the shared chats, blocking and reporting on one's own profile. While the account isn't
  // known this is false, so the page is drawn as somebody else's.
  const isOwn = useStore(({ me }) => me?.id === user.id);
  const name = localizeDisplayName(user.name);
  usePageTitle(name);
  return (
    <SafeScrollView>
      <RiseIn style={styles.head}>
        <Avatar uri={user.avatar} name={name} seed={user.id} size={96} />
        <Txt
          w="bold"
          size={22}
          center
          numberOfLines={3}
          accessibilityRole="header"
          aria-level={1}
          style={styles.text}
        >
          {name}
        </Txt>
        {!!user.username && (
          <Txt dim={2} center style={styles.text}>
            {`@${user.username}`}
          </Txt>
        )}
      </RiseIn>
      {user.bio ? (
        <View style={styles.about}>
          <InfoDescription about={user.bio} />
        </View>
      ) : null}
      {chatId !== undefined && <TheirMessages chatId={chatId} userId={user.id} />}
      {!isOwn && (
        <>
          <SharedChats chats={shared ?? []} />
          <ProfileActions profile={profile} onChange={onChange} />
        </>
      )}
    </SafeScrollView>
  );
}

const styles = StyleSheet.create({
  head: { alignItems: 'center', gap: 4, paddingTop: 24, paddingHorizontal: 20 },
  text: { maxWidth: '100%' },
  about: { marginTop: 18, marginHorizontal: 16 },
});
