/*
 * Renders the emoji, GIF and sticker panel and connects its picks to the composer. `usePanel` owns
 * the opening, height and focus state, while this component loads the panel's code on first
 * opening and shows a spinner until it arrives. Emoji go into the text being written, but a GIF or
 * sticker is sent at once and closes the panel. After closing, the panel stays mounted but hidden
 * and takes no touches.
 */
import { useEffect, useRef } from 'react';
import { ActivityIndicator, StyleSheet, type View } from 'react-native';
import Animated from 'react-native-reanimated';
import { t } from '@/i18n';
import { type EmojiRecord, rememberEmoji } from '@/lib/emoji';
import { errText } from '@/lib/error-texts';
import { useFeature } from '@/lib/features';
import type { GifItemRecord } from '@/lib/records';
import { sendGif } from '@/lib/store';
import { toast } from '@/lib/toast';
import { focusInPage, useCode } from '../../../kit';
import { useTheme } from '../../../kit/look/theme';
import type { ComposerProps } from '../Composer';
import type { ComposerState } from '../use-composer';
import type { PanelState } from './use-panel';

interface PanelPlaceProps extends Pick<ComposerProps, 'isTeam' | 'plain' | 'mediaOff'> {
  composer: ComposerState;
  panel: PanelState;
}

/** Emoji, GIFs and stickers below the field. */
export function PanelPlace({ composer, panel, isTeam, plain, mediaOff }: PanelPlaceProps) {
  const { chatId, options, privateContext, appendEmoji, slowGuard, sent } = composer;
  const { panelOpen, panelMounted, close } = panel;
  const theme = useTheme();
  const hasGifs = useFeature('gif');
  // Nothing is loaded before the first opening. If loading fails, `giveUp` closes and unmounts the
  // panel, so a later opening mounts it anew.
  const code = useCode(panelMounted, () => import('../../../emoji/EmojiGifPanel'), panel.giveUp);

  const place = useRef<View>(null);
  // Waits for the code as well, so the focus moves when the real panel is there and not while the
  // spinner shows.
  const takesFocus = panel.takesFocus && !!code;
  useEffect(() => {
    if (takesFocus) focusInPage(place.current);
  }, [takesFocus]);

  // Both refusals come before `close`, so a refused pick leaves the panel open. `sent` doesn't
  // wait for `sendGif`; a failure shows up later as a toast.
  const sendPicked = (item: GifItemRecord, kind: 'gif' | 'sticker') => {
    if (privateContext || !slowGuard()) return;
    close();
    sendGif(chatId, kind, item, options.replyTo).catch((error) => toast(errText(error), 'err'));
    sent({ ...options, text: '' });
  };
  const appendCustom = (emoji: EmojiRecord) => {
    rememberEmoji([emoji]);
    appendEmoji((marks) => marks.token(emoji));
  };

  // Must stay below the hooks, which have to run in the same order on every render.
  if (!panelMounted) return null;
  return (
    <Animated.View
      ref={place}
      role="group"
      aria-label={t('EmojiGifPanel.emojiEmojigifpanel')}
      tabIndex={-1}
      {...(!panelOpen && hidden)}
      style={[styles.place, !panelOpen && styles.still, panel.room]}
    >
      {code ? (
        <code.EmojiGifPanel
          chatId={chatId}
          height={panel.fullHeight}
          canManage={isTeam && !plain}
          gifs={hasGifs && !mediaOff && !privateContext}
          onEmoji={(text) => appendEmoji(() => text)}
          onCustom={appendCustom}
          onGif={sendPicked}
          onSearchFocusChange={panel.setSearchFocused}
        />
      ) : (
        <ActivityIndicator color={theme.accent} style={styles.awaited} />
      )}
    </Animated.View>
  );
}

/** Hides a closed panel from screen readers and keyboards. */
const hidden = {
  'aria-hidden': true,
  inert: true,
  importantForAccessibility: 'no-hide-descendants',
} as const;

/**
 * `overflow` clips the panel, which keeps its full height while `panel.room` shrinks: at 300 with
 * 120 covered by the keyboard, 180 stay visible.
 */
const styles = StyleSheet.create({
  place: { outlineWidth: 0, overflow: 'hidden', borderTopLeftRadius: 18, borderTopRightRadius: 18 },
  still: { pointerEvents: 'none' },
  awaited: { marginTop: 40 },
});
