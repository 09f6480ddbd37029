/*
 * Draws two short-lived things over a list of messages: a bar of reactions and a pulse. The parent
 * drives both through the ref, while the bar's own presses come back through `onReact`. Rects
 * arrive in window coordinates and are stored relative to the overlay, except for the bar's own
 * place, which stays in window coordinates to be compared with touches. While the bar is open it
 * looks at its message at intervals and closes when that has moved or can't be located.
 */
import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react';
import { Platform, StyleSheet, useWindowDimensions, View } from 'react-native';
import Animated, { FadeOut, Keyframe } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n';
import { usePrefs } from '@/lib/prefs';
import { preferredDoubleReaction } from '@/lib/reaction-rules';
import type { MessageRecord } from '@/lib/records';
import { Glass, useEscape, visualSide } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import type { Locate, QuickReactionsHandle, WindowRect } from '../../message/bubble-props';
import { everyReaction, firstReactions, placeQuickBar } from './quick-bar';
import { MoreReactions, ReactionButton } from './ReactionButtons';
import { ReactionPulse } from './ReactionPulse';

export interface QuickReactionOverlayHandle extends QuickReactionsHandle {
  close: () => void;
  /** Call it at the start of each touch, with its position in the window. */
  dismissOutside: (x: number, y: number) => void;
}

export interface QuickReactionOverlayProps {
  ref?: Ref<QuickReactionOverlayHandle>;
  /** Empty where the user can't react. */
  reactions: readonly string[];
  /** The chat allows only `reactions`. */
  limited: boolean;
  /** '' when nobody is signed in. */
  myId: string;
  /** The bar closes when this changes. */
  access: string;
  /** `ensure`: never takes the reaction away. */
  onReact: (message: MessageRecord, key: string, ensure?: boolean) => void;
}

/** Positions are relative to the overlay. */
interface OpenBar {
  /**
   * Used as the React key, so each new bar is mounted afresh: collapsed, with its own timer and
   * entrance.
   */
  serial: number;
  message: MessageRecord;
  anchor: WindowRect;
  locate: Locate;
  /**
   * The value of `access` when the bar was opened, kept for comparison with the current one.
   */
  access: string;
}

interface Pulse {
  serial: number;
  reaction: string;
  anchor: WindowRect;
}

const ENTER_MS = 120;
const EXIT_MS = 100;

/** New messages, a keyboard or a loading image can move the message away from under the bar. */
const CHECK_MS = 50;
/** Browsers don't blur the background of an element that fades in. */
const isPage = Platform.OS === 'web';

/**
 * Vertical distance that the message may drift before the bar closes, so that tiny shifts don't
 * close it.
 */
const STRAY = 3;

const rising = () =>
  new Keyframe({
    0: { opacity: 0, transform: [{ translateY: 6 }] },
    100: { opacity: 1, transform: [{ translateY: 0 }] },
  }).duration(ENTER_MS);

/**
 * The edges count as inside: with x 10 and width 100, a touch at 110 is still within the rect.
 */
const isInside = (rect: WindowRect, x: number, y: number) =>
  x >= rect.x && x <= rect.x + rect.width && y >= rect.y && y <= rect.y + rect.height;

/** Quick reactions: a bar above a tapped message, and a pulse over a double-tapped one. */
export function QuickReactionOverlay(props: QuickReactionOverlayProps) {
  const { ref, reactions, limited, access, onReact } = props;
  const [bar, setBar] = useState<OpenBar | null>(null);
  const [pulse, setPulse] = useState<Pulse | null>(null);
  const root = useRef<View>(null);
  // The overlay's top left corner in the window, measured at each layout. It is a ref because only
  // later calls of `local` need it, and changing it needn't render anything.
  const origin = useRef({ x: 0, y: 0 });
  // Null while no bar has been placed, which makes `dismissOutside` do nothing.
  const barPlace = useRef<WindowRect | null>(null);
  const serial = useRef(0);

  // Setting state during render makes React render again before it goes on to the children, so the
  // bar isn't shown with rights that no longer hold. The condition is false once `bar` is null,
  // which ends the repetition.
  if (bar && bar.access !== access) setBar(null);

  const close = () => {
    barPlace.current = null;
    setBar(null);
  };
  // Turns a window rect into one relative to the overlay. With the origin at y 80, a message at y
  // 300 gets y 220; its size stays the same.
  const local = ({ x, y, ...size }: WindowRect): WindowRect => ({
    x: x - origin.current.x,
    y: y - origin.current.y,
    ...size,
  });
  // There is no dependency list, so the handle is rebuilt after each render and its methods see
  // the current `reactions`, `limited` and `access`.
  useImperativeHandle(ref, () => ({
    close,
    // Ignored where the user can't react. A call while another bar is open replaces that bar.
    show(message, rect, locate) {
      if (reactions.length === 0) return;
      serial.current += 1;
      setBar({ serial: serial.current, message, anchor: local(rect), locate, access });
    },
    dismissOutside(x, y) {
      if (barPlace.current && !isInside(barPlace.current, x, y)) close();
    },
    // Closes an open bar, since the double tap has already made the choice. `ensure` is true, so
    // repeating the double tap doesn't take the reaction away. Returns the key it used, or
    // undefined when there is nothing to react with.
    react(message) {
      if (reactions.length === 0) return undefined;
      const key = preferredDoubleReaction(reactions, limited);
      close();
      onReact(message, key, true);
      return key;
    },
    // Reads the preference at the moment of the call, without subscribing to it. The new serial
    // restarts the animation even for the same reaction on the same message.
    burst(reaction, rect) {
      if (usePrefs.getState().reduceMotion) return;
      serial.current += 1;
      setPulse({ serial: serial.current, reaction, anchor: local(rect) });
    },
  }));

  return (
    <View
      ref={root}
      style={[StyleSheet.absoluteFill, styles.overlay]}
      onLayout={() => root.current?.measureInWindow((x, y) => (origin.current = { x, y }))}
    >
      {pulse && (
        <ReactionPulse
          key={pulse.serial}
          reaction={pulse.reaction}
          anchor={pulse.anchor}
          onEnd={() => setPulse(null)}
        />
      )}
      {bar && (
        <Bar
          {...props}
          {...bar}
          key={bar.serial}
          onPlace={(place) => (barPlace.current = place)}
          onCheck={() =>
            bar.locate((rect) => {
              // Both positions are relative to the overlay and only y counts. For an anchor at y
              // 200, the bar stays at 203 and closes at 204.
              if (!rect || Math.abs(local(rect).y - bar.anchor.y) > STRAY) close();
            })
          }
          onPick={(key) => {
            // Passes no `ensure`, unlike a double tap, so `onReact` may treat a pick of the user's
            // own reaction as its removal.
            onReact(bar.message, key);
            close();
          }}
          onClose={close}
        />
      )}
    </View>
  );
}

interface BarProps extends Pick<QuickReactionOverlayProps, 'reactions' | 'limited' | 'myId'> {
  message: MessageRecord;
  anchor: WindowRect;
  /** Receives the bar's position in the window. */
  onPlace: (place: WindowRect) => void;
  /** Called at intervals to check whether the message has moved. */
  onCheck: () => void;
  onPick: (key: string) => void;
  onClose: () => void;
}

function Bar(props: BarProps) {
  const { reactions, limited, myId, message, anchor, onPlace, onPick } = props;
  const { surface } = useTheme();
  useEscape(true, props.onClose);
  // The interval is set once on mounting, yet each tick calls the `onCheck` of the latest render.
  // With `onCheck` as a dependency, the timer would restart whenever the parent renders.
  const check = useEffectEvent(props.onCheck);
  useEffect(() => {
    const timer = setInterval(() => check(), CHECK_MS);
    return () => clearInterval(timer);
  }, []);
  const insets = useSafeAreaInsets();
  const { width: screenWidth } = useWindowDimensions();
  const isStill = usePrefs(({ reduceMotion }) => reduceMotion);
  const [expanded, setExpanded] = useState(false);
  const view = useRef<View>(null);

  const { keys, hasMore } = firstReactions(reactions, limited);
  const slots = keys.length + (hasMore ? 1 : 0);
  // Leaves out the keys already in the row, so no reaction is offered twice. It is empty while
  // collapsed, and its length tells `placeQuickBar` how many buttons have to fit behind the row.
  const others = expanded
    ? (limited ? reactions : everyReaction()).filter((key) => !keys.includes(key))
    : [];
  const space = { anchor, screenWidth, safeTop: insets.top, slots, behind: others.length };
  const { left, top, width, height, glyph } = placeQuickBar(space);

  // Shared by the row and the expanded list, so both use the glyph size computed for this bar. A
  // key that nobody has used may be absent from `message.reactions`, hence the optional call.
  const button = (key: string) => (
    <ReactionButton
      key={key}
      reaction={key}
      selected={!!message.reactions[key]?.includes(myId)}
      glyph={glyph}
      haptic={false}
      onPress={() => onPick(key)}
      style={styles.key}
    />
  );
  return (
    <Animated.View
      ref={view}
      entering={isStill ? undefined : rising()}
      exiting={isStill ? undefined : FadeOut.duration(EXIT_MS)}
      onLayout={() =>
        view.current?.measureInWindow((x, y, w, h) => onPlace({ x, y, width: w, height: h }))
      }
      style={[styles.place, visualSide('left', left), { top, width, height }]}
    >
      <Glass radius={24} style={[styles.bar, isPage && { backgroundColor: surface }]}>
        <View
          accessibilityRole="toolbar"
          accessibilityLabel={t('chat.touch.quickReactions')}
          style={styles.row}
        >
          {keys.map(button)}
          {hasMore && (
            <MoreReactions
              expanded={expanded}
              size={30}
              haptic={false}
              onPress={() => setExpanded(!expanded)}
            />
          )}
        </View>
        {expanded && (
          <Animated.ScrollView
            showsVerticalScrollIndicator={false}
            keyboardShouldPersistTaps="always"
            contentContainerStyle={styles.all}
          >
            {others.map(button)}
          </Animated.ScrollView>
        )}
      </Glass>
    </Animated.View>
  );
}

/**
 * The overlay is `box-none`, so touches beside the bar reach the messages below. `flexShrink` lets
 * the keys become narrower than 42 when the row is short of space.
 */
const styles = StyleSheet.create({
  overlay: { pointerEvents: 'box-none' },
  place: { position: 'absolute' },
  bar: { flex: 1, paddingHorizontal: 3, boxShadow: '0 4px 12px rgba(0, 0, 0, 0.18)' },
  row: {
    minHeight: 46,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-evenly',
  },
  key: { width: 42, height: 42, borderRadius: 21, flexShrink: 1 },
  all: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'center',
    paddingHorizontal: 4,
    paddingBottom: 4,
  },
});
