/*
 * Shows the menu of a pressed message in a full-window overlay: a dimmed background, an undimmed
 * copy of the message, a row of reactions and, below it, either the actions or the full set of
 * reactions. Placement begins with the window's size and an estimated height, and is computed
 * again when layout and the panel report real ones. Presses outside, escape requests and picks all
 * go through one `close`, which fades the menu, calls `onClose` and then runs what was picked. The
 * content is mounted only while `open` is true, so its state begins afresh at each opening.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isRTL, t } from '@/i18n';
import { usePrefs } from '@/lib/prefs';
import {
  besideText,
  closeThen,
  CONTEXT_ENTER,
  CONTEXT_EXIT,
  Glass,
  GlassBackdropProvider,
  type MenuItem,
  useReducedMotion,
  visualSide,
} from '../../kit';
import { walkedByArrows } from '../../kit/focus/arrow-keys';
import { Outside, Overlay } from '../../kit/windows/Overlay';
import type { WindowRect } from '../../message/bubble-props';
import type { BubblePreview } from './MenuMessageRow';
import { Grid, Label, MenuPanel } from './MenuPanel';
import { fitMessageMenu, messageActionWidth } from './placement';
import { firstReactions, officialReactions } from './quick-bar';
import { MoreReactions, ReactionButton } from './ReactionButtons';
import { MORE_REACTIONS, QUICK_REACTIONS } from './reactions';

export interface MessageMenuProps {
  open: boolean;
  /** Where in the window the message was pressed. */
  anchorY: number;
  /** The physical side of the pressed bubble, independent of the layout direction. */
  side: 'left' | 'right';
  /**
   * Without it no copy is drawn, and placement gets no message bounds, only `anchorY`.
   */
  preview?: BubblePreview;
  items: readonly MenuItem[];
  /** Undefined where the user can't react. */
  reactions?: readonly string[];
  /** The chat allows only `reactions`. */
  limited: boolean;
  /** The user's own reaction. */
  mine?: string;
  /** Null takes the user's reaction away. */
  onReact: (key: string | null) => void;
  /**
   * Called after the fade, or at once with reduced motion, and at most once per opening.
   */
  onClose: () => void;
}

/** The menu beside a message, with the rest of the screen dimmed. */
export function MessageMenu({ open, ...rest }: MessageMenuProps) {
  return open ? <MessageMenuContent {...rest} /> : null;
}

const STRIP_HEIGHT = 48;
const STRIP_GAP = 6;
const STRIP_PADDING = 5;
/**
 * Has to agree with the width of the `MoreReactions` button, because `Strip` takes this much off
 * the room for its keys.
 */
const MORE_WIDTH = 44;
/**
 * Like `GRIDS_HEIGHT`, used only to guess the panel's height until its content has been measured.
 */
const ROW_HEIGHT = 48;
const GRIDS_HEIGHT = 330;
const GRIDS_WIDTH = 336;
const RECENT_SHOWN = 16;
const RISE = 6;

function MessageMenuContent(props: Omit<MessageMenuProps, 'open'>) {
  const { anchorY, side, preview, items, reactions, limited, mine, onReact, onClose } = props;
  const insets = useSafeAreaInsets();
  const window = useWindowDimensions();
  // The window's size lets the first render place the menu; the overlay's own layout then replaces
  // it, since the column is positioned inside that view.
  const [size, setSize] = useState<{ width: number; height: number }>(window);
  const [isExpanded, setExpanded] = useState(false);
  // Null while the current panel hasn't reported its height.
  const [contentHeight, setContentHeight] = useState<number | null>(null);
  const { close, isLeaving, entered, left, risen } = useComingAndGoing(onClose);
  const bounds = useBounds(preview, window.height);

  const hasReactions = !!reactions && reactions.length > 0;
  // Three actions count as 3 × 48 = 144 before they are measured, so with the strip and its gap
  // placement gets 48 + 6 + 144 = 198.
  const estimate = isExpanded ? GRIDS_HEIGHT : ROW_HEIGHT * items.length;
  const reactionHeight = hasReactions ? STRIP_HEIGHT : 0;
  const reactionGap = hasReactions ? STRIP_GAP : 0;
  // The bounds are those that `useBounds` keeps up to date, so the menu is placed again when the
  // message moves.
  const { top, maxPanelHeight, maxWidth } = fitMessageMenu({
    ...size,
    insets,
    anchorY,
    reactionHeight,
    reactionGap,
    measuredHeight: reactionHeight + reactionGap + (contentHeight ?? estimate),
    messageBounds: bounds && { top: bounds.y, height: bounds.height },
  });

  // Picking the reaction that the user already has sends null, which takes it away. `onReact`
  // waits until the menu has closed.
  const pick = (key: string) => close(() => onReact(key === mine ? null : key));
  const panel = { maxHeight: maxPanelHeight, onContentHeight: setContentHeight };
  return (
    <Overlay label={t('chat.touch.messageActions')} onRequestClose={() => close()}>
      <Animated.View
        {...walkedByArrows}
        onLayout={({ nativeEvent }) => setSize(nativeEvent.layout)}
        style={[styles.window, isLeaving && styles.still, left]}
      >
        <Animated.View style={[StyleSheet.absoluteFill, entered]}>
          <Outside color={DIMMED} onPress={() => close()} />
        </Animated.View>
        {preview && bounds && <Preview {...bounds}>{preview.content}</Preview>}
        <Animated.View
          accessibilityViewIsModal
          onAccessibilityEscape={() => close()}
          style={[
            styles.column,
            { top, alignItems: (side === 'right') === isRTL ? 'flex-start' : 'flex-end' },
            visualSide(side, 12 + Math.max(insets[side], besideText(size.width))),
            risen,
          ]}
        >
          {hasReactions && (
            <Strip
              {...{ reactions, limited, mine, maxWidth, isExpanded }}
              onPick={pick}
              onExpand={() => {
                // The measured height belongs to the panel about to go, so null brings back the
                // estimate until the new one reports. Otherwise the grids would first be placed by
                // the height of the actions. The two panels have different keys, so React mounts a
                // new one rather than reusing the old one and its state.
                setContentHeight(null);
                setExpanded(!isExpanded);
              }}
            />
          )}
          {isExpanded && reactions ? (
            <MenuPanel key="reactions" {...panel} width={Math.min(GRIDS_WIDTH, maxWidth)}>
              <AllReactions {...{ reactions, limited, mine }} onPick={pick} />
            </MenuPanel>
          ) : items.length > 0 ? (
            <MenuPanel
              key="actions"
              {...panel}
              width={messageActionWidth(size.width, maxWidth)}
              actions={{ items, onPick: (item) => close(item.onPress) }}
            />
          ) : null}
        </Animated.View>
      </Animated.View>
    </Overlay>
  );
}

const DIMMED = 'rgba(0, 0, 0, 0.38)';

/** The menu fades out, closes, and only then runs the picked action. */
function useComingAndGoing(onClose: () => void) {
  const isReduced = useReducedMotion();
  const [isLeaving, setIsLeaving] = useState(false);
  // A ref and not state, because a second press can arrive before `isLeaving` has been rendered.
  const hasClosed = useRef(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Entering and leaving have separate values on nested views, so their opacities multiply. A menu
  // closed halfway through its entrance goes on from there without a jump: 0.5 entered and 0.4
  // gone gives 0.5 × 0.6 = 0.3.
  const coming = useSharedValue(isReduced ? 1 : 0);
  const going = useSharedValue(0);

  useEffect(() => {
    coming.set(isReduced ? 1 : withTiming(1, CONTEXT_ENTER));
  }, [coming, isReduced]);
  // Unmounting during the fade cancels the rest: neither `onClose` nor the picked action runs.
  useEffect(() => () => clearTimeout(timer.current), []);

  // The first call wins and later ones are dropped, together with their follow-up, so two quick
  // presses can't run two actions.
  const close = (followUp?: () => unknown) => {
    if (hasClosed.current) return;
    hasClosed.current = true;
    const finish = () => (followUp ? closeThen(onClose, followUp) : onClose());
    if (isReduced) {
      finish();
      return;
    }
    // Takes pointer events from the whole menu while it fades.
    setIsLeaving(true);
    going.set(withTiming(1, CONTEXT_EXIT));
    // Lasts as long as the fade, so the menu is still mounted until it can no longer be seen.
    timer.current = setTimeout(finish, CONTEXT_EXIT.duration);
  };

  const entered = useAnimatedStyle(() => ({ opacity: coming.get() }));
  const risen = useAnimatedStyle(() => ({
    opacity: coming.get(),
    transform: [{ translateY: (1 - coming.get()) * RISE }],
  }));
  const left = useAnimatedStyle(() => ({ opacity: 1 - going.get() }));
  return { close, isLeaving, entered, risen, left };
}

/** Time for the list to move after the window's height has changed. */
const SETTLING_MS = 500;
/**
 * With `SETTLING_MS` this makes about ten looks after a change of height; another change starts
 * the full time again.
 */
const LOOK_MS = 50;

/**
 * The message's position. The menu takes the focus from the field, which closes a browser's
 * keyboard: the message moves, and its copy has to follow.
 */
function useBounds(preview: BubblePreview | undefined, windowHeight: number) {
  const [bounds, setBounds] = useState(preview?.rect);
  // Has no setter on purpose: it keeps the height of the first render, to which later heights are
  // compared.
  const [openedAt] = useState(windowHeight);
  useEffect(() => {
    if (!preview || windowHeight === openedAt) return undefined;
    // A null rect is ignored, so the copy stays at its last known position.
    const look = () => preview.locate((rect) => rect && setBounds(rect));
    const looking = setInterval(look, LOOK_MS);
    const end = setTimeout(() => clearInterval(looking), SETTLING_MS);
    return () => {
      clearInterval(looking);
      clearTimeout(end);
    };
  }, [openedAt, preview, windowHeight]);
  return bounds;
}

/** A copy over the message, which thus seems undimmed. */
const Preview = ({ x, y, width, height, children }: WindowRect & { children: ReactNode }) => (
  <View
    aria-hidden
    {...{ inert: true }}
    style={[styles.preview, visualSide('left', x), { top: y, width, height }]}
  >
    {children}
  </View>
);

interface ReactionsProps extends Pick<MessageMenuProps, 'limited' | 'mine'> {
  reactions: readonly string[];
  onPick: (key: string) => void;
}

interface StripProps extends ReactionsProps {
  maxWidth: number;
  isExpanded: boolean;
  onExpand: () => void;
}

/** The first reactions, in one row above the panel. */
function Strip(props: StripProps) {
  const { reactions, limited, mine, maxWidth, isExpanded, onPick, onExpand } = props;
  const { keys, hasMore } = firstReactions(reactions, limited);
  // The keys share what the padding and the button for more leave over. With `maxWidth` 320 and
  // that button, room is 320 − 12 − 44 = 264: six keys get the full 44 each, eight get 33. The
  // lower limit of 0 prevents negative widths in a very narrow window.
  const room = Math.max(0, maxWidth - 12 - (hasMore ? MORE_WIDTH : 0));
  const width = Math.min(44, room / keys.length);
  return (
    // `Glass` blurs content of its own window, and this one has only the menu.
    <GlassBackdropProvider value={null}>
      <Glass radius={STRIP_HEIGHT / 2} style={styles.strip}>
        {keys.map((key) => (
          <ReactionButton
            key={key}
            reaction={key}
            selected={key === mine}
            glyph={Math.max(1, width - 4)}
            onPress={() => onPick(key)}
            style={[styles.key, { width }]}
          />
        ))}
        {hasMore && <MoreReactions expanded={isExpanded} size={32} onPress={onExpand} />}
      </Glass>
    </GlassBackdropProvider>
  );
}

/** Every reaction that the chat allows. */
function AllReactions({ reactions, limited, mine, onPick }: ReactionsProps) {
  const recent = usePrefs(({ recentEmoji }) => recentEmoji);
  const grid = (keys: readonly string[]) => <Grid keys={keys} mine={mine} onPick={onPick} />;
  // A limited chat, or a list longer than the quick reactions, shows exactly the given keys. In
  // other cases the grids come from the app's own lists and the user's recent emoji, not from
  // `reactions`.
  if (limited || reactions.length > QUICK_REACTIONS.length) {
    return (
      <>
        <Label text={t('MessageMenu.reactionsAllowedHereMessagemenu')} />
        {grid(reactions)}
      </>
    );
  }
  return (
    <>
      <Label text={t('chat.reactions.kelvorEmojiId')} />
      {grid(officialReactions())}
      {recent.length > 0 && <Label text={t('MessageMenu.recentlyUsed')} />}
      {recent.length > 0 && grid(recent.slice(0, RECENT_SHOWN))}
      <Label text={t('chat.reactions.allReactionsId')} />
      {grid([...QUICK_REACTIONS, ...MORE_REACTIONS])}
    </>
  );
}

/**
 * `box-none` on the column lets presses on its empty parts reach the background, which closes the
 * menu. The copy of the message takes no presses at all, so those close it too.
 */
const styles = StyleSheet.create({
  window: { flex: 1 },
  still: { pointerEvents: 'none' },
  preview: { position: 'absolute', pointerEvents: 'none' },
  column: { position: 'absolute', pointerEvents: 'box-none' },
  strip: {
    flexDirection: 'row',
    alignItems: 'center',
    height: STRIP_HEIGHT,
    paddingHorizontal: STRIP_PADDING,
    marginBottom: STRIP_GAP,
    boxShadow: '0 4px 12px rgba(0, 0, 0, 0.18)',
  },
  key: { height: 44, borderRadius: 22 },
});
