/*
 * Covers the chat with a search field and the results for its text. `SearchOverlay` owns the
 * search state and hands it to `Answer`, which shows progress, a failure with a retry, or the
 * list. The timeline's own filter decides which results appear, and a pressed result goes back to
 * the caller through `onPick`.
 */
import { ActivityIndicator, FlatList, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n';
import { errText } from '@/lib/error-texts';
import type { MessageRecord } from '@/lib/records';
import { KeyboardAvoidingView } from '@/platform/keyboard';
import {
  columns,
  Failure,
  IconButton,
  NoResults,
  RowGuard,
  SearchField,
  useScreenBottomPadding,
  useSpokenResults,
} from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { Overlay } from '../../kit/windows/Overlay';
import { FoundMessage } from './FoundMessage';
import { type MessageSearch, useMessageSearch } from './use-message-search';

/** The server's limit. A longer message that was pasted is found by its beginning. */
const LONGEST_QUESTION = 200;

interface SearchOverlayProps {
  open: boolean;
  chatId: string;
  /** Whether the timeline would show a message. */
  isShown: (message: MessageRecord) => boolean;
  onClose: () => void;
  onPick: (seq: number) => void;
}

/** Searches all messages of a chat. */
export function SearchOverlay({ open, chatId, isShown, onClose, onPick }: SearchOverlayProps) {
  const theme = useTheme();
  const { top } = useSafeAreaInsets();
  // Called even while the overlay is closed, so the text and results outlive a closing. `open`
  // keeps a closed overlay from asking the server.
  const search = useMessageSearch(chatId, open);
  // Must stay below the hooks, since React needs the same hooks in the same order at each render.
  if (!open) return null;
  return (
    <Overlay fades label={t('chat.searchMessages')} onRequestClose={onClose}>
      <KeyboardAvoidingView
        behavior="padding"
        style={[styles.whole, { backgroundColor: theme.bg, paddingTop: top }]}
      >
        <View style={[columns.text, styles.header]}>
          <IconButton
            icon="back"
            label={t('common.back')}
            size={23}
            color={theme.ink2}
            onPress={onClose}
          />
          <SearchField
            label={t('chat.searchMessages')}
            value={search.text}
            maxLength={LONGEST_QUESTION}
            onChangeText={search.setText}
          />
        </View>
        <Answer chatId={chatId} search={search} isShown={isShown} onPick={onPick} />
      </KeyboardAvoidingView>
    </Overlay>
  );
}

interface AnswerProps extends Pick<SearchOverlayProps, 'chatId' | 'isShown' | 'onPick'> {
  search: MessageSearch;
}

function Answer({ chatId, search: { text, found, retry }, isShown, onPick }: AnswerProps) {
  const theme = useTheme();
  const paddingBottom = useScreenBottomPadding();
  // Filtered at each render and not on loading, so a changed `isShown` also applies to results
  // that are already here. With three found and one hidden, two are listed and the count is 2. If
  // all are hidden, the list is empty and shows `NoResults`.
  const shown = found?.kind === 'ready' ? found.value.filter(isShown) : null;
  // The count is null while loading, after a failure or without a question, and 0 when a finished
  // search has nothing to show. The hook has to run before the returns below.
  useSpokenResults(text, shown && shown.length);
  // Null while the trimmed text has fewer than two characters: "a " counts as one, so the space
  // under the field stays empty.
  if (!found) return null;
  switch (found.kind) {
    case 'loading':
      return <ActivityIndicator color={theme.accent} style={styles.waiting} />;
    case 'failed':
      return <Failure reason={errText(found.error)} retry={retry} />;
    case 'ready':
      return (
        <FlatList
          data={shown}
          keyExtractor={({ id }) => id}
          renderItem={({ item }) => (
            <RowGuard of={item}>
              <FoundMessage chatId={chatId} message={item} onPick={onPick} />
            </RowGuard>
          )}
          ListEmptyComponent={<NoResults />}
          keyboardShouldPersistTaps="handled"
          keyboardDismissMode="on-drag"
          contentContainerStyle={[columns.text, { paddingBottom }]}
        />
      );
  }
}

const styles = StyleSheet.create({
  whole: { flex: 1 },
  header: { minHeight: 52, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 6 },
  waiting: { marginTop: 40 },
});
