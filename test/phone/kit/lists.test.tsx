/*
 * Checks what list rows, titles, chip strips and form fields show or compute, partly by rendering
 * them and partly by calling the functions behind them. The test renderer lays nothing out, so
 * sizes and text lines are passed as numbers or sent as events.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { ChatListRow, type ListedChat } from '@/ui/chat-row';
import { ListTitle, shortenTitle, titleTravel } from '@/ui/kit';
import { hiddenEdges } from '@/ui/kit/choices/ChipStrip';
import { scrollToField } from '@/ui/kit/fields/use-field-in-sight';
import { titleFit } from '@/ui/kit/screen/MovingTitle';

const chat = (more: Partial<ListedChat> = {}): ListedChat => ({
  id: 'c1',
  kind: 'group',
  title: 'Lobby',
  last_text: 'hello',
  last_sender: 'Ann',
  ...more,
});
const peer = { name: 'Bea', avatar: null };
const support = { status: 'open', closes_at: 0, role: 'student', peer } as const;

// The shared support record stays 'open', so 'Chat closed' in that case stands for the Arabic last
// message, not the status.
test.each<[string, Partial<ListedChat>, string]>([
  ['a group', {}, 'Lobby, Ann: hello'],
  ['a channel', { format: 'channel' }, 'Lobby, Channel, hello'],
  [
    'saved messages',
    { kind: 'saved', last_text: '' },
    'Saved messages, Your notes and forwarded messages',
  ],
  ['a chat without messages', { last_text: '' }, 'Lobby, No messages yet'],
  [
    'a support chat that was closed',
    {
      kind: 'support',
      last_text: 'أُغلقت المحادثة الخاصة',
      support: { ...support, parent: { id: 'p', title: 'Club' } },
    },
    'Bea, Private chat · Club, Chat closed',
  ],
  [
    'many messages',
    { unread: 1000, muted: true },
    'Lobby, Muted, Ann: hello, Unread messages: 999+',
  ],
  ['a mention', { unread_mentions: 2 }, 'Lobby, Ann: hello, All mentions'],
])('the accessible name of a chat row: %s', (_, more, name) => {
  render(<ChatListRow chat={chat(more)} onPress={jest.fn()} />);
  expect(screen.getByRole('button')).toHaveAccessibleName(name);
});

test('an academy’s name replaces a missing message, and a row without an action is disabled', () => {
  render(<ChatListRow chat={chat({ last_text: '' })} academy="Harbour School" tag="Work" />);
  screen.getByText('Harbour School');
  screen.getByText('Work');
  expect(screen.getByRole('button')).toBeDisabled();
});

// 'ab cd' fits, but not with the dots, so 'cd' goes. Direction marks in a measured line aren't in
// the title; counting them would move the cut up to three characters too far.
test.each([
  ['a space and a dash are dropped together', 'نادي Ann - كل يوم', ['نادي Ann - '], 'نادي Ann…'],
  ['half a word is dropped', 'نادي Photography', ['نادي Photo'], 'نادي…'],
  ['invisible marks don’t count', 'نادي Photography', ['\u200fنادي \u2066Photo\u2069'], 'نادي…'],
  ['a letter keeps its marks', 'مُحَمَّد', ['مُحَ'], 'مُحَ…'],
  ['a word that fits only without the dots is dropped', 'ab cd…', ['ab cd'], 'ab…'],
  ['nothing fits', 'abc', [''], '…'],
])('shortening a title: %s', (_, title, lines, shorter) => {
  expect(shortenTitle(title, lines)).toBe(shorter);
});

test('a mixed title is shortened until it fits, and read out in full', () => {
  const title = 'نادي Photography للجميع';
  render(<ListTitle testID="title">{title}</ListTitle>);
  const layout = { nativeEvent: { layout: { width: 120 } } };
  fireEvent(screen.getByLabelText(title).parent!.parent!, 'layout', layout);
  const tries: string[] = [];
  for (;;) {
    // The second match is a hidden copy for measuring; once it is gone, the title has settled.
    const probe = screen.getAllByTestId('title', { includeHiddenElements: true })[1];
    if (!probe) break;
    const text = String([probe.props.children].flat().join('')).replace(/\u200f/g, '');
    tries.push(text);
    // Pretends that 12 characters fit on a line: the full title breaks inside Photography, so that
    // word is dropped, and the next try has one line.
    const lines = [{ text: text.slice(0, 12) }, { text: text.slice(12) }].filter(
      (line) => line.text,
    );
    fireEvent(probe, 'textLayout', { nativeEvent: { lines } });
  }
  expect(tries).toEqual([title, 'نادي…']);
  expect(screen.getByLabelText(title)).toHaveTextContent(/نادي…/);
});

// Overflow is 260 - 200 = 60. Right to left, the title starts at -60 and moves to 0.
test.each([
  [200, 260, false, { overflow: 60, from: 0, to: -60, duration: 2400 }],
  [200, 260, true, { overflow: 60, from: -60, to: 0, duration: 2400 }],
  [200, 180, false, { overflow: 0, from: 0, to: 0, duration: 0 }],
  [0, 180, false, { overflow: 0, from: 0, to: 0, duration: 0 }],
])(
  'in a width of %s, a title of %s scrolls to its end (right to left: %s)',
  (viewport, content, isRtl, travel) => {
    expect(titleTravel(viewport, content, isRtl)).toEqual(travel);
  },
);

// 254 at scale 1.35 is about 188 at the normal size, which fits into 205, so 0.8 is enough (about
// 203). 400 would still be about 296, so it isn't shrunk in vain.
test.each([
  ['has room', 200, 180, 1.35, 1],
  ['would have room at the normal text size', 205, 254, 1.35, 0.8],
  ['is too long at any size', 200, 400, 1.35, 1],
  ['is too long at the normal text size', 200, 220, 1, 1],
  ['has no place yet', 0, 220, 1.35, 1],
])('a title that %s gets a fitting size', (_, viewport, content, scale, fit) => {
  expect(titleFit(viewport, content, scale)).toBeCloseTo(fit);
});

// One unit of slack is ignored at either end. At offset 200 the view reaches 200 + 300 = 500, so
// nothing is hidden there.
test.each([
  [{ viewport: 0, content: 900, offset: 0 }, '-'],
  [{ viewport: 300, content: 301, offset: 0 }, '-'],
  [{ viewport: 300, content: 500, offset: 1 }, 'end'],
  [{ viewport: 300, content: 500, offset: 100 }, 'start end'],
  [{ viewport: 300, content: 500, offset: 200 }, 'start'],
])('a row of chips with %j hides some at: %s', (measures, edges) => {
  const { start, end } = hiddenEdges(measures);
  expect([start && 'start', end && 'end'].filter(Boolean).join(' ') || '-').toBe(edges);
});

// The view shows 50 to 350, and 20 stay free beside the field: 400 + 40 + 20 - 300 = 160 below, 20
// - 20 = 0 above. A field higher than the view shows its top: 400 - 20 = 380.
test.each([
  ['is seen', 100, 40, null],
  ['lies below', 400, 40, 160],
  ['lies above', 20, 40, 0],
  ['is higher than the view', 400, 500, 380],
])('a field that %s scrolls to where it can be written in', (_, y, height, to) => {
  expect(scrollToField({ y, height }, { y: 50, height: 300 })).toBe(to);
});
