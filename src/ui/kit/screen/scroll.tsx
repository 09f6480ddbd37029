import type { Ref } from 'react';
import {
  ScrollView,
  type ScrollViewProps,
  type StyleProp,
  StyleSheet,
  type ViewStyle,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { KeyboardScrollView, type KeyboardScrollViewProps } from '@/platform/keyboard';
import { columns } from './columns';

const LEAST = 16;

/** The padding at the end of a list, which keeps its last row clear of the system's bar. */
export const useScreenBottomPadding = (extra = LEAST): number => useSafeAreaInsets().bottom + extra;

function useSafeContent(style: StyleProp<ViewStyle>, isHorizontal: boolean): StyleProp<ViewStyle> {
  const { bottom } = useSafeAreaInsets();
  if (isHorizontal) return style;
  const { paddingBottom, paddingVertical, padding } = StyleSheet.flatten(style) ?? {};
  const own = [paddingBottom, paddingVertical, padding].find((one) => typeof one === 'number');
  return [columns.text, style, { paddingBottom: bottom + Math.max(own ?? LEAST, LEAST) }];
}

export function SafeScrollView({
  contentContainerStyle,
  ...rest
}: ScrollViewProps & { ref?: Ref<ScrollView> }) {
  const content = useSafeContent(contentContainerStyle, !!rest.horizontal);
  return <ScrollView {...rest} contentContainerStyle={content} />;
}

/** Keeps the focused field above the keyboard. */
export function SafeKeyboardScrollView({
  contentContainerStyle,
  ...rest
}: KeyboardScrollViewProps) {
  const content = useSafeContent(contentContainerStyle, !!rest.horizontal);
  return (
    <KeyboardScrollView
      keyboardShouldPersistTaps="handled"
      {...rest}
      contentContainerStyle={[content, styles.centred]}
    />
  );
}

const styles = StyleSheet.create({
  /** In the page, its scroll bar takes space on both sides, so the column needn't shift. */
  centred: { start: 0 },
});
