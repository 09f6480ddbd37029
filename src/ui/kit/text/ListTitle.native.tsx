/*
 * Shows a title, and shortens one with both Latin and Arabic letters by trial layout. The box is
 * measured first, then an invisible copy of the title is laid out at that width. Each layout event
 * either accepts the text or replaces it with a shorter one, which is laid out in turn. Until a
 * text is accepted, the platform's own cut stays visible.
 */
import { useState } from 'react';
import {
  type StyleProp,
  StyleSheet,
  type TextLayoutEvent,
  type TextStyle,
  View,
} from 'react-native';
import { useInterfaceScale } from '../look/theme';
import type { ListTitleProps } from './ListTitle';
import { hasMixedTitle, shortenTitle } from './shorten-title';
import { normalizeText, withinLines } from './text-analysis';
import { Txt, type TxtProps } from './Txt';

/** Breaks lines the same way for measuring and for showing. */
const plainBreaks = { textBreakStrategy: 'simple', android_hyphenationFrequency: 'none' } as const;

interface Attempt {
  text: string;
  isDone: boolean;
}

/**
 * The title is read into state just once, so the caller must change the key whenever the title or
 * its layout changes.
 */
function Shortened({
  title,
  lines,
  width,
  ...text
}: Omit<TxtProps, 'children'> & { title: string; lines: number; width: number }) {
  const [attempt, setAttempt] = useState<Attempt>({ text: title, isDone: false });
  if (attempt.isDone) {
    return (
      <Txt {...text} {...plainBreaks} numberOfLines={undefined} accessibilityLabel={title}>
        {attempt.text}
      </Txt>
    );
  }
  const laidOut = (event: TextLayoutEvent) => {
    const shown = event.nativeEvent.lines.map((line) => line.text);
    // Zero lines would otherwise count as a fit and end the search.
    if (shown.length === 0) return;
    setAttempt((current) => {
      // An event from an earlier attempt must not shorten the current text again.
      if (current.isDone || current.text !== attempt.text) return current;
      // With `lines` at 2, a layout of 2 lines ends the search, while one of 3 passes its first 2
      // on for shortening.
      if (shown.length <= lines || current.text === '…') return { ...current, isDone: true };
      const next = shortenTitle(current.text, shown.slice(0, lines));
      // An unchanged text would keep the probe's key and might bring no further event, so the
      // search ends with the bare ellipsis.
      return next === current.text ? { text: '…', isDone: true } : { text: next, isDone: false };
    });
  };
  return (
    <>
      <Txt {...text} {...plainBreaks} numberOfLines={lines} accessibilityLabel={title}>
        {title}
      </Txt>
      <View aria-hidden style={[styles.probe, { width }]}>
        <Txt
          key={attempt.text}
          {...text}
          {...plainBreaks}
          numberOfLines={undefined}
          onTextLayout={laidOut}
        >
          {attempt.text}
        </Txt>
      </View>
    </>
  );
}

function MixedListTitle({ children, numberOfLines = 1, style, ...text }: ListTitleProps) {
  const scale = useInterfaceScale();
  // Zero means not measured yet.
  const [width, setWidth] = useState(0);
  const title = normalizeText(withinLines(children, numberOfLines)).trim();
  return (
    <View style={style} onLayout={(event) => setWidth(event.nativeEvent.layout.width)}>
      {width > 0 ? (
        <Shortened
          key={JSON.stringify([title, width, scale, numberOfLines, text.w, text.size])}
          {...text}
          title={title}
          lines={numberOfLines}
          width={width}
        />
      ) : (
        <Txt {...text} numberOfLines={numberOfLines} accessibilityLabel={title}>
          {title}
        </Txt>
      )}
    </View>
  );
}

/** A title in a list or header. Platforms cut those of mixed scripts in the wrong place. */
export function ListTitle({ numberOfLines = 1, style, ...rest }: ListTitleProps) {
  return hasMixedTitle(rest.children) ? (
    <MixedListTitle numberOfLines={numberOfLines} style={style} {...rest} />
  ) : (
    <Txt numberOfLines={numberOfLines} style={style as StyleProp<TextStyle>} {...rest} />
  );
}

const styles = StyleSheet.create({
  probe: { position: 'absolute', opacity: 0, pointerEvents: 'none' },
});
