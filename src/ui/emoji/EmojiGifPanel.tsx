/*
 * Puts a row of tabs above one grid, and mounts only the grid of the tab that is shown. The tabs
 * on offer depend on the props and on a feature flag, so the user's choice is checked against them
 * on each render and falls back to plain emoji. Picks go straight from the grids to the caller's
 * callbacks. The focus of the GIF search is reported upwards too, both by the grid and by a change
 * of tab.
 */
import { memo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import type { EmojiRecord } from '@/lib/emoji';
import { useFeature } from '@/lib/features';
import type { GifItemRecord } from '@/lib/records';
import { leavesFocus, Press, Txt, underWhite, walkedByArrows } from '../kit';
import { useTheme } from '../kit/look/theme';
import { usePanelWidth } from './CellRows';
import { CustomGrid } from './CustomGrid';
import { EmojiGrid } from './EmojiGrid';
import { GifGrid } from './GifGrid';

type Tab = 'emoji' | 'custom' | 'gifs' | 'stickers';

export interface EmojiGifPanelProps {
  onEmoji: (text: string) => void;
  /** Without it only plain emoji are offered. */
  onCustom?: (emoji: EmojiRecord) => void;
  /**
   * `kind` is singular, unlike the tab names: the 'stickers' tab reports 'sticker'.
   */
  onGif: (item: GifItemRecord, kind: 'gif' | 'sticker') => void;
  /** Also offers this chat's own emoji. */
  chatId?: string;
  /** The user may add and delete the chat's own emoji. */
  canManage?: boolean;
  /**
   * False hides both the GIF and the sticker tab, even where the feature is on.
   */
  gifs?: boolean;
  /**
   * Height of the whole panel with its tabs; the grid gets what the tabs leave over.
   */
  height?: number;
  /** Called when the panel's search field gets or loses the focus. */
  onSearchFocusChange?: (isFocused: boolean) => void;
}

/** Emoji, GIFs and stickers to pick from, where the keyboard would be. */
export const EmojiGifPanel = memo(function EmojiGifPanel({
  onEmoji,
  onCustom,
  onGif,
  chatId,
  canManage = false,
  gifs = true,
  height = 300,
  onSearchFocusChange,
}: EmojiGifPanelProps) {
  const theme = useTheme();
  const width = usePanelWidth();
  const hasGifs = useFeature('gif') && gifs;
  const [chosen, setChosen] = useState<Tab>('emoji');
  // The choice itself is not reset when its tab goes away. If `onCustom` is withdrawn while
  // 'custom' is chosen, 'emoji' is shown, and the custom tab returns as soon as the callback does.
  const isThere = chosen === 'emoji' || (chosen === 'custom' ? !!onCustom : hasGifs);
  const shown = isThere ? chosen : 'emoji';

  // The order of the keys is the order of the tabs. Spreading undefined or false adds nothing, so
  // a tab that is not offered has no key.
  const tabs: Partial<Record<Tab, string>> = {
    emoji: t('EmojiGifPanel.emojiEmojigifpanel'),
    ...(onCustom && { custom: t('EmojiGifPanel.customEmojigifpanel') }),
    ...(hasGifs && { gifs: 'GIF', stickers: t('chat.insights.stickersId') }),
  };
  // GIFs and stickers share one component, and `key={shown}` makes a switch between them mount it
  // anew, so the query and results of one do not carry over to the other.
  return (
    <View
      style={[styles.panel, { height, backgroundColor: theme.surface, borderTopColor: theme.line }]}
    >
      <View style={[styles.content, { width }]}>
        <View role="tablist" {...walkedByArrows} style={styles.tabs}>
          {(Object.keys(tabs) as Tab[]).map((tab) => (
            <Press
              key={tab}
              role="tab"
              accessibilityState={{ selected: tab === shown }}
              haptic={false}
              hitSlop={{ top: 6, bottom: 6 }}
              onPress={() => {
                // Said before the tab changes, because the change can unmount the search field,
                // and the caller should not depend on a blur event from a field that is going
                // away.
                onSearchFocusChange?.(false);
                setChosen(tab);
              }}
              style={[
                styles.tab,
                {
                  backgroundColor: tab === shown ? underWhite(theme, theme.accent) : theme.surface2,
                },
              ]}
              {...leavesFocus}
            >
              <Txt
                size={13.5}
                w={tab === shown ? 'bold' : 'regular'}
                color={tab === shown ? theme.accentInk : theme.ink2}
              >
                {tabs[tab]}
              </Txt>
            </Press>
          ))}
        </View>
        <View style={styles.body}>
          {shown === 'emoji' && <EmojiGrid onPick={onEmoji} />}
          {shown === 'custom' && onCustom && (
            <CustomGrid chatId={chatId} canManage={canManage} onPick={onCustom} />
          )}
          {(shown === 'gifs' || shown === 'stickers') && (
            <GifGrid
              key={shown}
              type={shown}
              onPick={onGif}
              onSearchFocusChange={onSearchFocusChange}
            />
          )}
        </View>
      </View>
    </View>
  );
});

/**
 * With `flex: 1` and `minHeight: 0` the content and body may shrink below their children's height,
 * so a long grid scrolls inside the panel instead of stretching it.
 */
const styles = StyleSheet.create({
  panel: { borderTopWidth: 1, alignItems: 'center' },
  content: { flex: 1, minHeight: 0 },
  tabs: { flexDirection: 'row', flexWrap: 'wrap', gap: 6, paddingHorizontal: 10, paddingTop: 8 },
  tab: {
    minHeight: 32,
    borderRadius: 16,
    justifyContent: 'center',
    paddingHorizontal: 14,
  },
  body: { flex: 1, minHeight: 0 },
});
