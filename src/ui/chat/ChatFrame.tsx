import { type ReactNode, type RefObject, useLayoutEffect, useState } from 'react';
import {
  type LayoutChangeEvent,
  Platform,
  StyleSheet,
  useWindowDimensions,
  View,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useStore } from '@/lib/store';
import { KeyboardAvoidingView } from '@/platform/keyboard';
import { androidBlur, columns, useBelowNotices } from '../kit';
import { useTheme } from '../kit/look/theme';
import { useKeyboardUp } from './composer/use-keyboard-up';

/** With real blur, the bars float above the messages; otherwise they stand beside them. */
const FLOATS = androidBlur;

const PINNED_BAR = 56;

/** Heights of the floating bars over the timeline; 0 where the bars don't float. */
export interface ChromeHeights {
  top: number;
  bottom: number;
}

type Measure = (side: keyof ChromeHeights) => (event: LayoutChangeEvent) => void;

/** Estimated until layout, so that the bars never cover the first message. */
export function useChromeHeights(chatId: string): { chrome: ChromeHeights; measure: Measure } {
  const insets = useSafeAreaInsets();
  const [chrome, setChrome] = useState(() => {
    if (!FLOATS) return { top: 0, bottom: 0 };
    const hasPins = (useStore.getState().pins[chatId] ?? []).length > 0;
    const top = insets.top + 44 + 12 + (hasPins ? PINNED_BAR : 0);
    return { top, bottom: insets.bottom + 68 };
  });
  const measure: Measure = (side) => (event) => {
    const height = Math.round(event.nativeEvent.layout.height);
    if (FLOATS) setChrome((now) => (now[side] === height ? now : { ...now, [side]: height }));
  };
  return { chrome, measure };
}

interface ChatFrameProps {
  ref: RefObject<View | null>;
  header: ReactNode;
  timeline: ReactNode;
  composer: ReactNode;
  /** Sheets and overlays. */
  children: ReactNode;
  measure: Measure;
  /** Called at the start of each touch, before other handlers. */
  onTouch: (x: number, y: number) => void;
}

/** Page height at 400% zoom, where the bars would leave no room for the messages. */
const LOW = 300;

/** On a low page the frame scrolls, and starts with the header scrolled out. */
function useLowFrame(frame: RefObject<View | null>): boolean {
  const isLow = useWindowDimensions().height < LOW && Platform.OS === 'web';
  useLayoutEffect(() => {
    const element = frame.current as unknown as HTMLElement | null;
    if (isLow) element?.scrollTo(0, element.scrollHeight);
  }, [frame, isLow]);
  return isLow;
}

/** Keeps notices, such as one about a failed send, off the text being written. */
function ClearOfNotices({ height }: { height: number }) {
  const { bottom } = useSafeAreaInsets();
  useBelowNotices(useKeyboardUp() ? height : height - bottom);
  return null;
}

export function ChatFrame(props: ChatFrameProps) {
  const { ref, header, timeline, composer, children, measure, onTouch } = props;
  const { bg } = useTheme();
  const isLow = useLowFrame(ref);
  const [composerHeight, setComposerHeight] = useState(0);
  const measureComposer = (event: LayoutChangeEvent) => {
    setComposerHeight(Math.round(event.nativeEvent.layout.height));
    measure('bottom')(event);
  };
  return (
    <View
      ref={ref}
      role="main"
      style={[styles.whole, { backgroundColor: bg }, isLow && styles.scrolled]}
      onStartShouldSetResponderCapture={({ nativeEvent }) => {
        onTouch(nativeEvent.pageX, nativeEvent.pageY);
        return false;
      }}
    >
      {!FLOATS && <View style={[styles.header, columns.text]}>{header}</View>}
      <KeyboardAvoidingView behavior="padding" style={isLow ? styles.window : styles.whole}>
        <View style={styles.whole}>{timeline}</View>
        <View style={FLOATS ? styles.below : styles.composer} onLayout={measureComposer}>
          <View style={columns.text}>{composer}</View>
        </View>
      </KeyboardAvoidingView>
      {FLOATS && (
        <View style={styles.above} onLayout={measure('top')}>
          <View style={columns.text}>{header}</View>
        </View>
      )}
      {children}
      <ClearOfNotices height={composerHeight} />
    </View>
  );
}

const styles = StyleSheet.create({
  whole: { flex: 1 },
  scrolled: { overflow: 'scroll' },
  window: { height: '100%' },
  header: { paddingBottom: 6 },
  composer: { paddingTop: 6 },
  above: { position: 'absolute', top: 0, left: 0, right: 0 },
  below: { position: 'absolute', bottom: 0, left: 0, right: 0 },
});
