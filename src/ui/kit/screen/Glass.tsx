import { BlurTargetView, BlurView } from 'expo-blur';
import { createContext, memo, type ReactNode, type RefObject, useContext } from 'react';
import {
  Platform,
  type StyleProp,
  StyleSheet,
  View,
  type ViewProps,
  type ViewStyle,
} from 'react-native';
import { isFastAndroid } from '@/platform/device';
import { useTheme } from '../look/theme';

export const androidBlur = isFastAndroid();

/** Whether the page can blur. Where it can't, glass is opaque, or text would show through it. */
const pageBlurs = Platform.OS === 'web' && CSS.supports('backdrop-filter', 'blur(1px)');

type Backdrop = RefObject<View | null>;
const BackdropContext = createContext<Backdrop | null>(null);

/** Tells the glass inside it what to blur: the screen's `GlassBackdrop`, or null for flat glass. */
export function GlassBackdropProvider({
  value,
  children,
}: {
  value: Backdrop | null;
  children?: ReactNode;
}) {
  return <BackdropContext value={value}>{children}</BackdropContext>;
}

/** Holds everything that a screen renders behind its glass. */
export function GlassBackdrop({ ref, ...rest }: ViewProps & { ref?: Backdrop }) {
  return androidBlur ? <BlurTargetView ref={ref} {...rest} /> : <View ref={ref} {...rest} />;
}

function withAlpha(colour: string, alpha: number): string {
  const digits = /^#?([0-9a-f]{6})$/i.exec(colour)?.[1];
  if (!digits) return colour;
  const [red, green, blue] = [0, 2, 4].map((at) => parseInt(digits.slice(at, at + 2), 16));
  return `rgba(${red}, ${green}, ${blue}, ${alpha})`;
}

export interface GlassProps {
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
  radius?: number;
  /** Clips the children at the rounded corners. */
  clip?: boolean;
}

/** A translucent surface for what floats above the content. */
export const Glass = memo(function Glass({ children, style, radius = 22, clip }: GlassProps) {
  const { dark, surface } = useTheme();
  const backdrop = useContext(BackdropContext);
  const edge = {
    borderRadius: radius,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: dark ? 'rgba(255, 255, 255, 0.12)' : 'rgba(0, 0, 0, 0.08)',
  };
  if (androidBlur && backdrop) {
    return (
      <BlurView
        blurTarget={backdrop}
        blurMethod="dimezisBlurViewSdk31Plus"
        intensity={60}
        tint={dark ? 'dark' : 'light'}
        style={[
          edge,
          styles.clipped,
          { backgroundColor: withAlpha(surface, dark ? 0.5 : 0.55) },
          style,
        ]}
      >
        {children}
      </BlurView>
    );
  }
  return (
    <View
      style={[
        edge,
        clip && styles.clipped,
        pageBlurs
          ? [styles.frosted, { backgroundColor: withAlpha(surface, dark ? 0.9 : 0.93) }]
          : { backgroundColor: surface }, // opaque, or text would show through
        style,
      ]}
    >
      {children}
    </View>
  );
});

/** How much of a screen the floating tab bar covers; 0 outside the tabs. */
export const FloatingChatBarHeight = createContext(0);

const styles = StyleSheet.create({
  clipped: { overflow: 'hidden' },
  frosted: { backdropFilter: 'blur(14px)' } as ViewStyle,
});
