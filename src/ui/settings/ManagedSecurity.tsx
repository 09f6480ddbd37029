/*
 * Shows the groups page by page, each row leading to that group's security screen. `usePages`
 * fetches through `loadGroups` and merges the pages with `join`. Until the first page is ready its
 * loading state fills the screen; a later page that fails leaves the rows in place and puts a
 * retry below them.
 */
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { ask } from '@/lib/ask';
import { errText } from '@/lib/error-texts';
import type { ManagedGroupsAnswer } from '@/lib/records';
import {
  Button,
  Empty,
  Header,
  joinEntries,
  SafeScrollView,
  Screen,
  ScreenAwaited,
  SettingsLoadState,
  useFailureNotice,
  usePages,
} from '../kit';
import { ScreensSection } from './ScreensSection';

async function loadGroups(before?: ManagedGroupsAnswer): Promise<ManagedGroupsAnswer> {
  // The first page is asked for without `before`, so `after` is undefined. Later the `next` of the
  // previous answer is sent back as `after`.
  const query = { after: before?.next || undefined };
  const { groups, next } = await ask('GET /me/protection-groups', { query });
  // A missing `next` becomes null, the one value that the screen compares with to hide the button
  // for more.
  return { groups, next: next || null };
}

/**
 * `next` comes from the newer page alone: keeping the older one would ask for the same page again.
 */
const join = (shown: ManagedGroupsAnswer, more: ManagedGroupsAnswer): ManagedGroupsAnswer => ({
  groups: joinEntries(shown.groups, more.groups),
  next: more.next,
});

/** The groups whose security the user manages. */
export function ManagedSecurity() {
  const { loaded, reload, paging, loadMore } = usePages('groups', loadGroups, join);
  useFailureNotice(loaded);
  return (
    <Screen>
      <Header title={t('security.managedGroups')} />
      <SafeScrollView>
        {loaded.kind !== 'ready' ? (
          <ScreenAwaited loaded={loaded} retry={reload} />
        ) : loaded.value.groups.length === 0 ? (
          <Empty icon="shield" title={t('security.noManagedGroups')} />
        ) : (
          <ScreensSection
            entries={loaded.value.groups.map(({ id, title }) => ({
              icon: 'shield',
              title,
              screen: 'chat/security',
              id,
            }))}
          />
        )}
        {paging.kind === 'failed' ? (
          <SettingsLoadState error={errText(paging.error)} retry={loadMore} />
        ) : (
          loaded.kind === 'ready' &&
          loaded.value.next !== null && (
            <Button
              small
              kind="secondary"
              title={t('security.loadMore')}
              loading={paging.kind === 'loading'}
              onPress={loadMore}
              style={styles.more}
            />
          )
        )}
      </SafeScrollView>
    </Screen>
  );
}

const styles = StyleSheet.create({ more: { margin: 16 } });
