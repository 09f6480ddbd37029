/*
 * Shows a centred notice with a single button. Two values read from the store decide where the
 * button leads: a settled session goes to the chats, any other to the route that `homeOf` gives.
 */
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { goToChats, router } from '@/lib/navigation';
import { homeOf, isSettled } from '@/lib/shell/guards';
import { useStore } from '@/lib/store';
import { Button, Empty, SafeScrollView } from '../kit';

/** Shown for a link that leads nowhere, with a button that leads on. */
export function DeadLink({ title }: { title: string }) {
  const home = useStore(homeOf);
  const isSignedIn = useStore(isSettled);
  // Label and action depend on the same flag and must change together. `replace` drops the dead
  // link from the history, so going back doesn't reopen it.
  const onward = isSignedIn ? t('routeNotFound.backToCommunities') : t('routeNotFound.continue');
  return (
    <SafeScrollView contentContainerStyle={styles.centred}>
      <Empty
        icon="link"
        title={title}
        sub={t('routeNotFound.description')}
        action={
          <Button
            title={onward}
            onPress={() => (isSignedIn ? goToChats() : router.replace(home))}
          />
        }
      />
    </SafeScrollView>
  );
}

const styles = StyleSheet.create({
  centred: { flexGrow: 1, justifyContent: 'center', marginHorizontal: 16 },
});
