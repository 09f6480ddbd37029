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
  /** Words before the text, in a colour of their own. */
  lead?: { text: string; color: string };
  /** For the app's own words, whatever language the names in them are of. */
  writingDirection?: TextStyle['writingDirection'];
  /** Of its place. */
  style?: StyleProp<ViewStyle>;
}

/** A browser cuts a line off at its edge. Where words run the other way, that may be where they begin. */
const runsBothWays = (text: string, lines: number) =>
  isRTL
    ? /\p{Script=Latin}/u.test(text) || (lines > 1 && /\d\d/.test(text))
    : hasArabicLetters(text);

/** A text of so many lines at most, which ends where reading stops. */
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

/** What follows keeps its own direction: after an Arabic name, "Shall we?" would begin with its question mark. */
const OWN_DIRECTION = '\u2068';

/** In place of a blank, for a first word without end to begin beside the lead and not below it. */
const KEEPS_LINE = '\u00a0';

/** A single line has room for the beginning of its last word too, and keeps to the side of what is said of it. */
const SINGLE_LINE = { wordBreak: 'break-all', textAlign: TEXT_START } as object as TextStyle;

interface Attempt {
  /** What is to be shown where; another text, or another size, begins anew. */
  key: string;
  width: number;
  /** What of the lead is shown: a long name may fill the line alone. */
  start: string;
  shown: string;
  isDone: boolean;
}

/** All of it is laid out and then shortened, before anybody sees it. */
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

  /** A box that is as wide as its text has shrunk with it. */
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
