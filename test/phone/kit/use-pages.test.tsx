/*
 * Tests paging with a list whose pages are answered by hand, in any order. aList() records where
 * each request began, so calls that were ignored show up as missing entries.
 */
import { act, renderHook } from '@testing-library/react-native';
import { usePages } from '@/ui/kit';

interface Page {
  names: string;
  next: number | null;
}

/** A list whose pages the test answers. `calls` has where each page begins. */
function aList() {
  const calls: { from: number; answer: (page: Page) => void; fail: () => void }[] = [];
  const load = (before?: Page) =>
    new Promise<Page>((answer, failed) => {
      calls.push({ from: before?.next ?? 0, answer, fail: () => failed(new Error('no')) });
    });
  // The newer page is spread into the result, so its next decides where loading goes on, while the
  // names are joined.
  const { result } = renderHook(() =>
    usePages('a', load, (shown, more) => ({ ...more, names: `${shown.names} ${more.names}` })),
  );
  const answer = (call: number, names: string, next: number | null) =>
    act(async () => calls[call]!.answer({ names, next }));
  const names = () =>
    result.current.loaded.kind === 'ready' ? result.current.loaded.value.names : null;
  return { calls, answer, names, list: () => result.current };
}

test('pages join until the last one, and a failed page can be loaded again', async () => {
  const { calls, answer, names, list } = aList();
  await answer(0, 'ann', 1);
  act(() => list().loadMore());
  // Ignored, as a page is already loading: the retry below is therefore call 2.
  act(() => list().loadMore());
  expect(list().paging).toEqual({ kind: 'loading' });
  await act(async () => calls[1]!.fail());
  expect(list().paging).toMatchObject({ kind: 'failed' });
  expect(names()).toBe('ann');
  act(() => list().loadMore());
  await answer(2, 'bob', null);
  expect([names(), list().paging]).toEqual(['ann bob', { kind: 'idle' }]);
  // next is null now, so this adds no call.
  act(() => list().loadMore());
  expect(calls.map(({ from }) => from)).toEqual([0, 1, 1]);
});

test('a further page doesn’t bring back what a reload has removed', async () => {
  const { calls, answer, names, list } = aList();
  await answer(0, 'ann eve', 2);
  act(() => list().loadMore());
  // The page from 2 belongs to the old list and is dropped when it comes; call 2 is the reload.
  // Asking for more meanwhile starts nothing.
  act(() => list().reload()); // Eve was banned
  await answer(1, 'bob', null);
  expect(names()).toBe('ann eve');
  act(() => list().loadMore());
  await answer(2, 'ann', 1);
  expect([names(), list().paging]).toEqual(['ann', { kind: 'idle' }]);
  act(() => list().loadMore());
  expect(calls.map(({ from }) => from)).toEqual([0, 2, 0, 1]);
});
