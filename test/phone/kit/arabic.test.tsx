/*
 * Checks how text and icons are laid out when the device's language is Arabic: direction marks,
 * alignment, mirroring and sides.
 */
import { render, screen } from '@testing-library/react-native';
import { StyleSheet } from 'react-native';
import { Icon, Txt, type TxtProps, visualSide } from '@/ui/kit';

// Jest lifts this call above the imports, so the kit already finds Arabic when it loads.
jest.mock('@/platform/locales', () => ({ deviceLanguages: () => ['ar'] }));

/**
 * Invisible characters that set the direction of the text next to them.
 */
const RLM = '\u200f';
const LRM = '\u200e';

// Purely Arabic text gets no mark. Mixed text gets one on both sides on a single line, but only in
// front on two. With textFlow 'content' there is no mark, and the Latin start makes the text ltr.
test.each<[TxtProps, string, object]>([
  [{ children: 'مرحبا', numberOfLines: 1 }, 'مرحبا', { writingDirection: 'rtl' }],
  [{ children: 'مرحبا Ann', numberOfLines: 1 }, `${RLM}مرحبا Ann${RLM}`, { paddingHorizontal: 4 }],
  [
    { children: 'Ann قالت', numberOfLines: 2 },
    `${RLM}Ann قالت`,
    { writingDirection: 'rtl', textAlign: 'left' },
  ],
  [
    { children: 'Ann قالت', textFlow: 'content' },
    'Ann قالت',
    { writingDirection: 'ltr', textAlign: 'right' },
  ],
  [
    { children: 'Ann', numberOfLines: 1, style: { padding: 0 } },
    `${LRM}Ann${LRM}`,
    { textAlign: 'left', padding: 0 },
  ],
])('an Arabic interface renders %j', (text, shown, style) => {
  render(<Txt {...text} testID="text" />);
  const { props } = screen.getByTestId('text');
  expect(props.children).toBe(shown);
  expect(StyleSheet.flatten(props.style)).toEqual(expect.objectContaining(style));
});

test('in Arabic, pointing icons aren’t mirrored, and the right side is the start', () => {
  render(
    <>
      <Icon name="back" />
      <Icon name="play" />
    </>,
  );
  expect(JSON.stringify(screen.toJSON())).not.toContain('scaleX');
  expect(visualSide('right', 8)).toEqual({ start: 8 });
});
