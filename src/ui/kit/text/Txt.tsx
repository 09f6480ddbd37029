import { Fragment, isValidElement, type ReactNode, type Ref } from 'react';
import { Platform, StyleSheet, Text, type TextProps, type TextStyle } from 'react-native';
import { isRTL } from '@/i18n';
import { isolateIdentifiers, isolateNumbers, LRM } from '@/i18n/text';
import { partsOf } from '../children';
import { withWholeNumbers } from '../fields/whole-numbers';
import { type FontWeight, fonts, latinFonts } from '../look/fonts';
import { keptStyle } from '../look/kept-styles';
import { TEXT_START, useInterfaceScale, useTheme } from '../look/theme';
import { spokenIn } from './spoken-in';
import { describeText, normalizeText, withinLines } from './text-analysis';

const RLM = '\u200f';
const LINE = 1.55;
const SMALLEST_FIT = 0.85;

export interface TxtProps extends TextProps {
  ref?: Ref<Text>;
  w?: FontWeight;
  /** In points, before the interface scale. */
  size?: number;
  color?: string;
  center?: boolean;
  /** The second or the third ink of the theme. */
  dim?: 2 | 3;
  /** The plain text, if the children contain elements. */
  content?: string;
  /**
   * Set for what people wrote: it is aligned as its own language is. But a single line stands for a
   * longer text, and is aligned with the layout.
   */
  textFlow?: 'content';
  /** Spaces after the text, to make room for something else. */
  tail?: string;
  /** False for texts that must not stay in memory. */
  cacheText?: boolean;
}

const isWord = (node: ReactNode): node is string | number =>
  typeof node === 'string' || typeof node === 'number';

function wordsOf(node: ReactNode): string {
  if (isWord(node)) return String(node);
  if (Array.isArray(node)) return (node as ReactNode[]).map(wordsOf).join('');
  return isValidElement<{ children?: ReactNode }>(node) ? wordsOf(node.props.children) : '';
}

const hasElements = (node: ReactNode): boolean =>
  Array.isArray(node) ? (node as ReactNode[]).some(hasElements) : isValidElement(node);

function hasSidePadding(style: TextStyle): boolean {
  return style.padding !== undefined || style.paddingHorizontal !== undefined;
}

/**
 * Browsers cut a single line at the side of its box, which may be the beginning of its last words.
 * This cuts it where reading ends, and breaks the last word to fill the line.
 */
const cutWhereReadingStops = Platform.select({
  web: {
    display: '-webkit-box',
    whiteSpace: 'pre-wrap',
    wordBreak: 'break-all',
    WebkitBoxOrient: 'vertical',
    WebkitLineClamp: 1,
  } as object as TextStyle,
});

/**
 * For a text whose direction is opposite to the layout's. Aligned with the layout, it would lose
 * its beginning, or the dots after its last line. So the box is as wide as the text, and stands
 * where the text would.
 */
const asWideAsText = Platform.select({
  web: {
    width: 'fit-content',
    flexGrow: 0,
    flexBasis: 'auto',
    textAlign: 'right',
  } as object as TextStyle,
});

/** For screen readers. Titles set level 1 themselves. */
const BELOW_TITLE = { 'aria-level': 2 };

/** The line height for text of this size, scaled to the user's text size. */
export const useLineHeight = (size: number): number => Math.ceil(size * LINE * useInterfaceScale());

/** Every text of the app. Applies the user's text size, a fitting font and the right direction. */
export function Txt({
  w = 'regular',
  size = 15,
  color,
  center,
  dim,
  style,
  children,
  content,
  textFlow,
  tail = '',
  cacheText,
  ...rest
}: TxtProps) {
  const theme = useTheme();
  const scale = useInterfaceScale();
  const own: TextStyle = StyleSheet.flatten(style) ?? {};
  const isContent = textFlow === 'content';
  const within = (text: string) => withinLines(text, rest.numberOfLines);
  const plain = within(wordsOf(children));
  const analysed = content === undefined ? plain : within(content);
  const analysis = describeText(
    analysed,
    w,
    isRTL,
    true,
    isContent,
    own.writingDirection,
    cacheText ?? !isContent,
  );
  const { writingDirection } = analysis;
  const isTextRtl = writingDirection === 'rtl';

  // A line that is cut loses its word order there, unless marks hold both ends.
  const held =
    rest.numberOfLines === 1 &&
    (rest.ellipsizeMode ?? 'tail') === 'tail' &&
    writingDirection !== 'auto' &&
    (analysis.mixed || isTextRtl !== isRTL);
  const mark = isTextRtl ? RLM : LRM;
  const before = held ? mark : analysis.prefix;
  const after = held ? mark : '';

  const written = (text: string) => {
    const normal = normalizeText(within(text));
    const whole = analysis.arabic ? isolateIdentifiers(normal) : normal;
    return isContent && isTextRtl ? isolateNumbers(whole) : whole;
  };
  const laidOut = isTextRtl && rest.numberOfLines === 1 ? withWholeNumbers : String;
  const shown = hasElements(children)
    ? [
        before,
        ...partsOf(children).map(({ key, part }) => (
          <Fragment key={key}>{isWord(part) ? laidOut(written(String(part))) : part}</Fragment>
        )),
        after + tail,
      ]
    : laidOut(before + (plain === analysed ? analysis.text : written(plain)) + after + tail);

  const isOpposite = writingDirection !== 'auto' && isTextRtl !== isRTL;
  const hasOwnSide = isContent && rest.numberOfLines !== 1;
  const cutsItself = held && analysis.mixed;
  const mayLoseEnd = (rest.numberOfLines ?? 1) > 1 || (cutsItself && isTextRtl);
  const hugs = !!asWideAsText && mayLoseEnd && isOpposite && !hasOwnSide && !center;
  const grows = (own.flex ?? own.flexGrow ?? 0) > 0;
  const base = own.fontSize ?? size;
  const lineHeight = Math.ceil(Math.max(own.lineHeight ?? 0, base * LINE) * scale);

  return (
    <Text
      ellipsizeMode="tail"
      {...spokenIn(analysis.language)}
      {...(rest.accessibilityRole === 'header' && BELOW_TITLE)}
      {...rest}
      allowFontScaling={false}
      minimumFontScale={
        rest.adjustsFontSizeToFit
          ? Math.max(SMALLEST_FIT, rest.minimumFontScale ?? 0)
          : rest.minimumFontScale
      }
      style={[
        faceOf(
          (analysis.latin ? latinFonts : fonts)[w],
          color ?? (dim === 3 ? theme.ink3 : dim === 2 ? theme.ink2 : theme.ink),
        ),
        placeOf(
          center ? 'center' : hasOwnSide && isOpposite ? 'right' : TEXT_START,
          writingDirection,
        ),
        held && !hasSidePadding(own) && styles.held,
        cutsItself && (hasOwnSide || !isOpposite || hugs) && cutWhereReadingStops,
        style,
        hugs && [asWideAsText, { maxWidth: own.maxWidth ?? '100%' }, grows && styles.apart],
        typeof own.height === 'number' && {
          height: undefined,
          minHeight: Math.max(own.height, lineHeight),
        },
        sizeOf(base * scale, lineHeight),
      ]}
    >
      {shown}
    </Text>
  );
}

const faceOf = keptStyle((fontFamily: string, color: string) => ({ fontFamily, color }));
const placeOf = keptStyle(
  (textAlign: TextStyle['textAlign'], writingDirection: TextStyle['writingDirection']) => ({
    textAlign,
    writingDirection,
  }),
);
const sizeOf = keptStyle((fontSize: number, lineHeight: number) => ({ fontSize, lineHeight }));

const styles = StyleSheet.create({
  held: { paddingHorizontal: 4 },
  /** Keeps what follows in the row at its end. */
  apart: { marginRight: 'auto' },
});
