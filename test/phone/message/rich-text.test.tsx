/*
 * Draws text through `richLinks` and checks that links, mentions and custom emoji come out as
 * separate pieces with the right names and actions.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { Linking } from 'react-native';
import { Txt } from '@/ui/kit';
import { rich, richLinks } from '@/ui/message/rich-text';

const draw = (text: string, onMention?: (name: string) => void, onPressIn?: () => void) =>
  render(
    <Txt content={text}>{richLinks(text, undefined, 19, '#123456', onPressIn, onMention)}</Txt>,
  );

test('links and mentions can be pressed', () => {
  // The rejection plays a device that can't open the address; the press has to survive it.
  const open = jest.spyOn(Linking, 'openURL').mockRejectedValue(new Error('no browser'));
  const touched = jest.fn();
  const mentioned = jest.fn();
  draw('See WWW.a.b/٢. Ask @ann_1', mentioned, touched);
  const link = screen.getByRole('link', { name: 'WWW.a.b/2' });
  fireEvent(link, 'pressIn');
  fireEvent.press(link);
  fireEvent.press(screen.getByRole('link', { name: '@ann_1' }));
  expect(touched).toHaveBeenCalledTimes(1);
  expect(open.mock.calls).toEqual([['https://WWW.a.b/٢']]);
  expect(mentioned.mock.calls).toEqual([['ann_1']]);
});

test('a mention stays in one piece in Arabic text, and is no link without an action', () => {
  draw('اسأل @ann_1');
  // U+2066 and U+2069 isolate the mention from left to right, so the @ can't drift away from the
  // name in Arabic text.
  expect(screen.getByText('\u2066@ann_1\u2069')).toHaveStyle({ color: '#123456' });
  expect(screen.queryByRole('link')).toBeNull();
});

test('a custom emoji is drawn in its place and read out', () => {
  // Counted in UTF-16 units: "up " takes 0 to 2, so the emoji starts at 3 and is 2 long.
  const ents = [{ o: 3, l: 2, e: 's_bull' }];
  expect(rich('up', undefined, 19)).toBe('up');
  render(<Txt>{richLinks('up 📈 www.a.b', ents, 19, '#123456')}</Txt>);
  expect(screen.getByLabelText('📈')).toBeOnTheScreen();
  expect(screen.getByRole('link', { name: 'www.a.b' })).toBeOnTheScreen();
});
