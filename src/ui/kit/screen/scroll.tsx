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

/** The space that a list leaves at its end, so that its last row stands clear of the system's bar. */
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

/** Keeps the field that is being written in above the keyboard. */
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
  /** A page's bar takes as much room on both sides: the column needn't make up for it. */
  centred: { start: 0 },
});
