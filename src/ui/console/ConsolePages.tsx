/*
 * Fits paged data to ConsoleList, which knows only a plain list. The items are taken out of the
 * loaded page value, and a footer with a button is added while there is more to load. The first
 * load and its retry stay with ConsoleList, while the footer shows the progress and failure of
 * further pages.
 */
import type { ComponentProps } from 'react';
import { StyleSheet, View } from 'react-native';
import { errText } from '@/lib/error-texts';
import { Button, type Loaded, type Pages, TextColumn, Txt } from '../kit';
import { ConsoleList } from './ConsoleList';

/**
 * Both omitted props are built here from pages; the others pass through unchanged.
 */
interface ConsolePagesProps<Page, Item> extends Omit<
  ComponentProps<typeof ConsoleList<Item>>,
  'list' | 'footer'
> {
  pages: Pages<Page>;
  /** The items of a page that have a card. */
  itemsOf: (page: Page) => readonly Item[];
  /** The title of the button for the next page. */
  more: string;
}

function itemsIn<Page, Item>(
  loaded: Loaded<Page>,
  itemsOf: (page: Page) => readonly Item[],
): Loaded<readonly Item[]> {
  // The spread keeps the other fields of a ready load, such as a later failure, which ConsoleList
  // needs for its notice.
  return loaded.kind === 'ready' ? { ...loaded, value: itemsOf(loaded.value) } : loaded;
}

/** A list with a button that loads the next page. */
export function ConsolePages<Page extends { next: number | null }, Item>({
  pages: { loaded, reload, paging, loadMore },
  itemsOf,
  more,
  ...list
}: ConsolePagesProps<Page, Item>) {
  // Only null means the end, so a next of 0 still shows the button.
  const hasMore = loaded.kind === 'ready' && loaded.value.next !== null;
  return (
    <ConsoleList
      {...list}
      list={{ loaded: itemsIn(loaded, itemsOf), reload }}
      footer={
        hasMore ? (
          <TextColumn>
            <View style={styles.more}>
              {paging.kind === 'failed' && (
                <Txt center dim={2} aria-live="polite">
                  {errText(paging.error)}
                </Txt>
              )}
              <Button
                kind="secondary"
                title={more}
                loading={paging.kind === 'loading'}
                onPress={loadMore}
              />
            </View>
          </TextColumn>
        ) : null
      }
    />
  );
}

const styles = StyleSheet.create({ more: { paddingHorizontal: 12, paddingBottom: 12, gap: 8 } });
