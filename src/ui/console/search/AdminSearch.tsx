import { useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { toast } from '@/lib/toast';
import { ConsolePage } from '../../common/ConsolePage';
import { Button, columns, Empty, Input, SafeScrollView, useErrorNotice } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { AccessLog } from './AccessLog';
import { Hits } from './Hits';
import { useStaffSearch } from './use-staff-search';

/** Searches the messages of all communities, and shows the log of such searches. */
export const AdminSearch = () => (
  <ConsolePage
    title={t('settings.searchAllCommunitiesSettings')}
    subtitle={t('admin.forModerationAndSafetyEverySearchIsSearch')}
  >
    <Search />
  </ConsolePage>
);

const SHORTEST_WORD = 2;
const LONGEST_SEARCH = 200;

function Search() {
  const theme = useTheme();
  const [typed, setTyped] = useState('');
  const [shown, setShown] = useState<'nothing' | 'hits' | 'log'>('nothing');
  const { results, search, isSearching } = useStaffSearch();
  const { loaded } = results;
  const hasHits = shown === 'hits' && loaded.kind === 'ready';
  useErrorNotice(loaded.kind === 'failed' ? loaded.error : undefined);
  const submit = () => {
    const word = typed.trim();
    if (word.length < SHORTEST_WORD)
      return toast(t('admin.enterAKeywordWithAtLeast2Search'), 'err');
    setShown('hits');
    search(word);
  };
  return (
    <>
      <View style={[columns.text, styles.line]}>
        <Input
          accessibilityLabel={t('admin.keywordSearch')}
          placeholder={t('admin.keywordSearch')}
          returnKeyType="search"
          autoCapitalize="none"
          maxLength={LONGEST_SEARCH}
          value={typed}
          onChangeText={setTyped}
          onSubmitEditing={submit}
          style={styles.field}
        />
        <Button
          small
          title={t('admin.search')}
          loading={isSearching && !hasHits}
          onPress={submit}
          style={styles.button}
        />
      </View>
      <View style={styles.content}>
        {shown === 'log' ? (
          <AccessLog />
        ) : hasHits ? (
          <Hits results={results} />
        ) : (
          <Beginning onLog={() => setShown('log')} />
        )}
        {isSearching && hasHits && (
          <View style={[styles.waiting, { backgroundColor: theme.surface }]}>
            <ActivityIndicator color={theme.accent} />
          </View>
        )}
      </View>
    </>
  );
}

const Beginning = ({ onLog }: { onLog: () => void }) => (
  <SafeScrollView keyboardShouldPersistTaps="handled">
    <Empty
      icon="search"
      title={t('admin.searchByKeywordSearch')}
      sub={t('admin.searchCoversMessagesInAllPublicAndSearch')}
      action={<Button kind="ghost" title={t('admin.adminActivityLogSearch')} onPress={onLog} />}
    />
  </SafeScrollView>
);

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: 8, padding: 12 },
  field: { flex: 1, minWidth: 0 },
  button: { minHeight: 52 },
  content: { flex: 1 },
  waiting: {
    position: 'absolute',
    top: 8,
    alignSelf: 'center',
    borderRadius: 20,
    padding: 8,
    pointerEvents: 'none',
  },
});
