/*
 * Checks when a community's description is shown, when it can be folded, and when its link can be
 * pressed. Folding depends on the number of characters or, for short texts with many lines, on a
 * measured height, which the tests supply as layout events because nothing is laid out here.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { InfoDescription } from '@/ui/common/InfoDescription';

const more = () => screen.queryByRole('button', { name: 'Show more' });

test('an empty description shows no card', () => {
  render(<InfoDescription about="" link={null} />);
  expect(screen.toJSON()).toBeNull();
});

test.each([
  [130, false],
  [131, true],
])('a text of %s characters can be folded: %s', (length, isFolded) => {
  render(<InfoDescription about={'a'.repeat(length)} />);
  expect(!!more()).toBe(isFolded);
});

test('a short text of many lines can be folded once its height is known', () => {
  render(<InfoDescription about={'one\ntwo\nthree\nfour'} />);
  // The text is rendered twice: once cut to three lines for the reader, and once whole, to be
  // measured. The second is hidden, so the query has to include hidden elements.
  const [shown, whole] = screen.getAllByText(/^one/, { includeHiddenElements: true });
  expect(shown).toHaveProp('numberOfLines', 3);
  const layout = (height: number) => ({ nativeEvent: { layout: { height } } });
  // At 24 a line, 72 is three lines, which fit, and 96 is all four of them.
  fireEvent(whole!, 'layout', layout(72));
  expect(more()).toBeNull();
  fireEvent(whole!, 'layout', layout(96));
  fireEvent.press(more()!);
  expect(screen.getByText(/^one/)).not.toHaveProp('numberOfLines', 3);
  expect(screen.getByRole('button', { name: 'Show less' })).toBeExpanded();
});

test('a username is no button, a public link is', () => {
  const onLink = jest.fn();
  const { rerender } = render(<InfoDescription link="@rowing" />);
  screen.getByText('Username');
  expect(screen.queryByRole('button')).toBeNull();
  rerender(<InfoDescription publicLink link="https://kelvor.example/c/rowing" onLink={onLink} />);
  fireEvent.press(screen.getByText('Public link'));
  expect(onLink).toHaveBeenCalledTimes(1);
});
