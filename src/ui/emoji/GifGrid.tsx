/*
 * Shows a search field above a three-column list of GIFs or stickers. The query, the pages and the
 * loading state live in the search hook; this component turns them into a list, a spinner or a
 * message. Typing changes the query and thereby starts a new search, and nearing the end of the
 * list asks for the next page. A tap gives the item to the caller together with its kind.
 */
import { Image } from 'expo-image';
import { memo } from 'react';
import { ActivityIndicator, FlatList, StyleSheet, View } from 'react-native';
import { direction, t } from '@/i18n';
import type { GifItemRecord } from '@/lib/records';
import { Button, DigitInput, leavesFocus, Press, Txt } from '../kit';
import { INPUT_RIGHT, useTheme } from '../kit/look/theme';
import { usePanelWidth } from './CellRows';
import { gridByArrows } from './grid-keys';
import { type GifType, useGifSearch } from './use-gif-search';

const COLUMNS = 3;
const GAP = 6;
const EDGE = 8;

interface GifGridProps {
  type: GifType;
  /**
   * `kind` is derived from `type`: 'gifs' becomes 'gif', and 'stickers' becomes 'sticker'.
   */
  onPick: (item: GifItemRecord, kind: 'gif' | 'sticker') => void;
  onSearchFocusChange?: (isFocused: boolean) => void;
}

/** GIFs or stickers of the provider, and a search among them. */
export const GifGrid = memo(function GifGrid({ type, onPick, onSearchFocusChange }: GifGridProps) {
  const theme = useTheme();
  const isGif = type === 'gifs';
  // Takes off the two edges and the two gaps before dividing. A width of 360 leaves 360 - 16 - 12
  // = 332, so each side is 110 after rounding down.
  const side = Math.floor((usePanelWidth() - 2 * EDGE - (COLUMNS - 1) * GAP) / COLUMNS);
  const { query, setQuery, items, state, problem, loadMore, retry } = useGifSearch(type);
  const hint = t(
    isGif ? 'EmojiGifPanel.searchGifsEmojigifpanel' : 'EmojiGifPanel.searchStickersEmojigifpanel',
  );
  // `problem` also covers an empty result and a provider that is switched off. Only 'failed' gets
  // the retry button, since asking again would not change the other two.
  const failure =
    problem === null ? null : (
      <View style={styles.problem}>
        <Txt dim={2} center>
          {problem}
        </Txt>
        {state === 'failed' && (
          <Button small kind="secondary" title={t('security.retry')} onPress={retry} />
        )}
      </View>
    );
  // The message replaces the list only when there are no items. If a later page fails, the loaded
  // items stay and the message with its button becomes the footer. While loading, the list is kept
  // even when empty, because the spinner is its footer. GIFs are cropped to fill their square,
  // while stickers are fitted whole, without a background.
  return (
    <View {...gridByArrows} style={styles.whole}>
      <DigitInput
        value={query}
        onChangeText={setQuery}
        placeholder={hint}
        placeholderTextColor={theme.ink2}
        accessibilityLabel={hint}
        onFocus={() => onSearchFocusChange?.(true)}
        onBlur={() => onSearchFocusChange?.(false)}
        style={[styles.search, { backgroundColor: theme.surface2, color: theme.ink }]}
      />
      {problem !== null && items.length === 0 ? (
        <View style={styles.whole}>{failure}</View>
      ) : (
        <FlatList
          data={items}
          numColumns={COLUMNS}
          keyExtractor={({ id }) => id}
          renderItem={({ item, index }) => (
            <Press
              accessibilityLabel={`${isGif ? 'GIF' : t('chat.insights.stickersId')} ${index + 1}`}
              haptic={false}
              onPress={() => onPick(item, isGif ? 'gif' : 'sticker')}
              {...leavesFocus}
            >
              <Image
                source={item.preview ?? item.url}
                recyclingKey={item.id}
                contentFit={isGif ? 'cover' : 'contain'}
                cachePolicy="memory-disk"
                accessible={false}
                style={[
                  { width: side, height: side },
                  isGif && { borderRadius: 8, backgroundColor: theme.surface2 },
                ]}
              />
            </Press>
          )}
          ListFooterComponent={
            state === 'loading' ? (
              <ActivityIndicator color={theme.accent} style={styles.spinner} />
            ) : (
              failure
            )
          }
          onEndReached={loadMore}
          onEndReachedThreshold={0.4}
          keyboardShouldPersistTaps="always"
          showsVerticalScrollIndicator={false}
          columnWrapperStyle={styles.row}
          contentContainerStyle={styles.grid}
        />
      )}
      <Txt size={10.5} dim={2} center style={styles.source}>
        {t('EmojiGifPanel.poweredByGiphyEmojigifpanel')}
      </Txt>
    </View>
  );
});

/**
 * `EDGE` and `GAP` are used here and in the calculation of `side`. Spacing set here without them
 * would make three cells too wide or too narrow for a row.
 */
const styles = StyleSheet.create({
  whole: { flex: 1, minHeight: 0 },
  search: {
    minHeight: 38,
    margin: EDGE,
    paddingHorizontal: 12,
    paddingVertical: 6,
    borderRadius: 10,
    fontSize: 15,
    textAlign: INPUT_RIGHT,
    writingDirection: direction,
  },
  grid: { paddingHorizontal: EDGE, gap: GAP },
  row: { gap: GAP },
  spinner: { paddingVertical: 16 },
  problem: { alignItems: 'center', gap: 10, paddingVertical: 20, paddingHorizontal: 16 },
  source: { paddingVertical: 3 },
});
