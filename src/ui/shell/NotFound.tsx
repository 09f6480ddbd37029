import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { goToChats, router } from '@/lib/navigation';
import { homeOf, isSettled } from '@/lib/shell/guards';
import { useStore } from '@/lib/store';
import { Button, Empty, SafeScrollView, Screen } from '../kit';

/** Stands where an address leads nowhere. */
export function NotFound() {
  const home = useStore(homeOf);
  const isSignedIn = useStore(isSettled);
  const onward = isSignedIn ? t('routeNotFound.backToCommunities') : t('routeNotFound.continue');
  return (
    <Screen>
      <SafeScrollView contentContainerStyle={styles.centred}>
        <Empty
          icon="link"
          title={t('routeNotFound.title')}
          sub={t('routeNotFound.description')}
          action={
            <Button
              title={onward}
              onPress={() => (isSignedIn ? goToChats() : router.replace(home))}
            />
          }
        />
      </SafeScrollView>
    </Screen>
  );
}

const styles = StyleSheet.create({
  centred: { flexGrow: 1, justifyContent: 'center', marginHorizontal: 16 },
});
