import { useLayoutEffect, useRef, useState } from 'react';
import {
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { isRTL } from '@/i18n';
import { hasArabicLetters } from '@/i18n/text';
import { TEXT_START, useInterfaceScale } from '../look/theme';
import { fillLine, shortenTitle } from './shorten-title';
import { normalizeText, withinLines } from './text-analysis';
import { Txt, type TxtProps, useLineHeight } from './Txt';
import { wordsWithRoom } from './words-with-room';

export interface CutTextProps extends Omit<TxtProps, 'children' | 'style' | 'numberOfLines'> {
  children: string;
  lines: number;
  /** Words before the text, in their own colour. */
  lead?: { text: string; color: string };
  /** Set for the app's own texts, whatever the language of the names in them. */
  writingDirection?: TextStyle['writingDirection'];
  /** The style of its box. */
  style?: StyleProp<ViewStyle>;
}

/**
 * Whether the text runs in both directions. A browser cuts a line at the box's edge, where the
 * words of such a text may begin.
 */
const runsBothWays = (text: string, lines: number) =>
  isRTL
    ? /\p{Script=Latin}/u.test(text) || (lines > 1 && /\d\d/.test(text))
    : hasArabicLetters(text);

/** A text of at most `lines` lines. It is cut where reading ends. */
export function CutText(props: CutTextProps) {
  const { lines, style, children: whole, writingDirection, ...rest } = props;
  const children = withinLines(whole, lines);
  if (runsBothWays((rest.lead?.text ?? '') + children, lines)) {
    return (
      <Measured lines={lines} style={style} writingDirection={writingDirection} {...rest}>
        {children}
      </Measured>
    );
  }
  return (
    <Whole
      {...rest}
      numberOfLines={lines}
      style={[style as StyleProp<TextStyle>, writingDirection && { writingDirection }]}
    >
      {children}
    </Whole>
  );
}

const Whole = ({ lead, children, ...rest }: Pick<CutTextProps, 'lead' | 'children'> & TxtProps) => (
  <Txt {...rest}>
    {lead?.text ? <Text style={{ color: lead.color }}>{lead.text}</Text> : null}
    {children}
  </Txt>
);

/** Keeps the text's own direction: after an Arabic name, "Shall we?" would begin with "?". */
const OWN_DIRECTION = '\u2068';

/** Replaces the space after the lead, so that an endless first word begins beside it. */
const KEEPS_LINE = '\u00a0';

/** A single line also shows the beginning of its last word, and is aligned with the layout. */
const SINGLE_LINE = { wordBreak: 'break-all', textAlign: TEXT_START } as object as TextStyle;

interface Attempt {
  /** The text with its size. For another key, the fitting begins again. */
  key: string;
  width: number;
  /** The visible part of the lead. A long name may fill the line alone. */
  start: string;
  shown: string;
  isDone: boolean;
}

/** Lays out the whole text and shortens it until it fits, before anything is painted. */
function Measured({ lines, style, children, lead, writingDirection, ...rest }: CutTextProps) {
  const box = useRef<View>(null);
  const scale = useInterfaceScale();
  const lineHeight = useLineHeight(rest.size ?? 15);
  const text = (lead?.text ? OWN_DIRECTION : '') + normalizeText(children).trim();
  const before = (lead?.text ?? '').replace(/ $/, KEEPS_LINE);
  const key = [scale, lines, rest.w, rest.size, before, text].join('|');
  const [last, setAttempt] = useState<Attempt>();
  const attempt =
    last?.key === key ? last : { key, width: 0, start: before, shown: text, isDone: false };
  const { start, shown, isDone } = attempt;

  useLayoutEffect(() => {
    if (isDone) return;
    const { offsetWidth: width, firstChild } = box.current as unknown as HTMLElement;
    const seen = width > 0 ? wordsWithRoom(firstChild as HTMLElement, lines, lineHeight) : null;
    const cut = (whole: string, room: string) =>
      lines === 1 ? fillLine(whole, room) : shortenTitle(whole, [room]);
    const room = (seen ?? '').slice(start.length);
    let next = { start, shown };
    if (seen !== null) {
      const isLeadCut = start !== '' && room === '';
      next = isLeadCut
        ? { start: cut(start, seen), shown: '' }
        : { start, shown: cut(shown, room) };
    }
    setAttempt({ key, width, ...next, isDone: next.start === start && next.shown === shown });
  }, [isDone, key, lineHeight, lines, shown, start]);

  /** Whether the cut text fits after a resize. A smaller box may have shrunk with its text. */
  const stillFits = (width: number) => {
    const { firstChild } = box.current as unknown as HTMLElement;
    return (
      width <= attempt.width + 1 &&
      wordsWithRoom(firstChild as HTMLElement, lines, lineHeight) === null
    );
  };

  return (
    <View
      ref={box}
      onLayout={({ nativeEvent: { layout } }) => {
        if (isDone && !stillFits(layout.width)) setAttempt(undefined);
      }}
      style={[styles.box, { maxHeight: lines * lineHeight }, style]}
    >
      <Whole
        {...rest}
        lead={lead && { ...lead, text: start }}
        style={[lines === 1 && SINGLE_LINE, writingDirection && { writingDirection }]}
      >
        {shown}
      </Whole>
    </View>
  );
}

const styles = StyleSheet.create({ box: { overflow: 'hidden' } });
