/*
 * Checks how texts and number fields turn what they are given into what is drawn: digits become
 * Western ones, invisible direction marks are added, and fonts and boxes follow the script and the
 * chosen text size. That size is module state, which setSize changes and afterEach puts back to
 * 100.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { StyleSheet, Text } from 'react-native';
import { DigitInput, type DigitInputProps, Txt, type TxtProps } from '@/ui/kit';
import { fonts, latinFonts, setInterfaceFontPercent } from '@/ui/kit/look/theme';
import { describeText } from '@/ui/kit/text/text-analysis';

const RLM = '\u200f';
const LRM = '\u200e';
/**
 * Text between LRI and PDI is laid out left to right without affecting what surrounds it.
 */
const LRI = '\u2066';
const PDI = '\u2069';

const setSize = (percent: number) => act(() => setInterfaceFontPercent(percent));
afterEach(() => setSize(100));

function drawn(text: TxtProps) {
  render(<Txt {...text} testID="text" />);
  const { children, style } = screen.getByTestId('text').props;
  return { shown: [children].flat().join(''), style: StyleSheet.flatten(style) };
}

// A single Arabic line gets a mark at either end, but not if it may wrap or is cut at its head.
// The full stop after the address stays outside the isolate, as it belongs to the sentence.
test.each<[string, TxtProps, string]>([
  ['nothing', {}, ''],
  ['a number', { children: 1234 }, '1234'],
  ['other digits', { children: ['١', '٢', 3] }, '123'],
  ['an English line', { children: 'Lobby', numberOfLines: 1 }, 'Lobby'],
  ['an Arabic line', { children: 'مرحبا', numberOfLines: 1 }, `${RLM}مرحبا${RLM}`],
  ['an Arabic paragraph', { children: 'مرحبا', numberOfLines: 2 }, 'مرحبا'],
  [
    'a line cut at its head',
    { children: 'مرحبا', numberOfLines: 1, ellipsizeMode: 'head' },
    'مرحبا',
  ],
  [
    'an address inside Arabic',
    { children: 'راسل ann@kelvor.test.' },
    `راسل ${LRI}ann@kelvor.test${PDI}.`,
  ],
  ['an address alone', { children: 'ann@kelvor.test' }, 'ann@kelvor.test'],
  [
    'a direction that the letters would not give',
    { children: 'مرحبا', style: { writingDirection: 'ltr' } },
    `${LRM}مرحبا`,
  ],
])('the digits and direction marks of %s', (_, text, shown) => {
  expect(drawn(text).shown).toBe(shown);
});

test('a text with elements inside is formatted as one', () => {
  render(
    <Txt testID="line">
      {'٢ '}
      <>
        <Text>أصدقاء</Text>
        {' @ann'}
      </>
    </Txt>,
  );
  expect(screen.getByTestId('line')).toHaveTextContent(`2 أصدقاء ${LRI}@ann${PDI}`);
  // The first string holds just a digit, so the direction has to come from the nested element.
  expect(screen.getByTestId('line')).toHaveStyle({ writingDirection: 'rtl' });
});

test('texts and their boxes grow with the chosen text size', () => {
  setSize(125);
  // 16 grows to 16 * 1.25 = 20, with a line of 31. The height of 20 would grow to 25 and cut that
  // line, so it becomes a minimum of 31.
  const { style } = drawn({ children: 'Lobby', size: 16, style: { height: 20 } });
  expect(style).toMatchObject({ fontSize: 20, lineHeight: 31, minHeight: 31, height: undefined });
  expect(drawn({ children: 'Lobby', style: { fontSize: 12, lineHeight: 40 } }).style).toMatchObject(
    { fontSize: 15, lineHeight: 50 },
  );
});

test('each script has its font, and a text that shrinks to fit stays readable', () => {
  expect(drawn({ children: 'Привет 2', w: 'bold' }).style.fontFamily).toBe(latinFonts.bold);
  expect(drawn({ children: 'مرحبا Ann' }).style.fontFamily).toBe(fonts.regular);
  drawn({ children: 'Lobby', adjustsFontSizeToFit: true, minimumFontScale: 0.5 });
  expect(screen.getByTestId('text').props.minimumFontScale).toBe(0.85);
});

test('the text cache holds the latest 512 texts, but no secret or long ones', () => {
  const about = (text: string, mayKeep = true) =>
    describeText(text, 'regular', false, true, false, undefined, mayKeep);
  const first = about('first');
  const second = about('second');
  // 'first', 'second' and these 510 fill the 512 places. Reading 'first' makes it the latest, so
  // 'one more' pushes out 'second'. toBe compares identity: the same object means it came from the
  // cache.
  for (let i = 0; i < 510; i += 1) about(`text ${i}`);
  expect(about('first')).toBe(first);
  about('one more');
  expect(about('first')).toBe(first);
  expect(about('second')).not.toBe(second);
  expect(about('secret', false)).not.toBe(about('secret', false));
  expect(about('long'.repeat(150))).not.toBe(about('long'.repeat(150)));
});

test.each<[DigitInputProps, string, string]>([
  [{ keyboardType: 'decimal-pad' }, '١٫٥', '1.5'],
  [{ inputMode: 'decimal' }, '٢,75', '2,75'], // there may be more to come
  [{ dollars: true }, '$2,750', '2750'],
  [{}, '٢,75', '2,75'],
])('a field %j reads %s as %s', (field, typed, taken) => {
  const changed = jest.fn();
  // The field is given the raw text, so finding it by the taken one shows that it is converted for
  // display as well.
  render(<DigitInput {...field} value={typed} placeholder="٠,٠٠" onChangeText={changed} />);
  fireEvent.changeText(screen.getByDisplayValue(taken), typed);
  expect(changed).toHaveBeenCalledWith(taken);
  screen.getByPlaceholderText('0,00');
});

test('a typed number is normalised when the field is left, an ambiguous one isn’t', () => {
  const changed = jest.fn();
  const { rerender } = render(
    <DigitInput inputMode="decimal" value="2,75" onChangeText={changed} />,
  );
  fireEvent(screen.getByDisplayValue('2,75'), 'blur');
  expect(changed).toHaveBeenCalledWith('2.75');
  // '2,75' is read as a decimal comma, but '2,750' may also group thousands, so the field leaves
  // it alone and the count stays 1.
  rerender(<DigitInput inputMode="decimal" value="2,750" onChangeText={changed} />);
  fireEvent(screen.getByDisplayValue('2,750'), 'blur');
  expect(changed).toHaveBeenCalledTimes(1);
});

// The box doesn't grow by 1.35, to about 70. Padding and border take 22 of the 54, which leaves 32
// for the larger line.
test.each([
  [100, 52],
  [135, 54],
])('at a text size of %s % a field is %s high', (percent, minHeight) => {
  setSize(percent);
  render(
    <DigitInput
      testID="field"
      style={{ minHeight: 52, fontSize: 16, paddingVertical: 10, borderWidth: 1 }}
    />,
  );
  expect(screen.getByTestId('field')).toHaveStyle({ minHeight });
});
