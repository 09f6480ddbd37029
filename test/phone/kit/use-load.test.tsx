/*
 * Tests the hooks that load a value and send changes, with calls whose answers the test mostly
 * gives by hand. That makes the order of answers, reloads, unmounting and further changes exact.
 * Failures are reported through the shared notice, and a failed change can also make a shown list
 * load again.
 */
import { act, renderHook } from '@testing-library/react-native';
import { NavigationContext } from 'expo-router/react-navigation';
import type { ReactNode } from 'react';
import { ApiError } from '@/lib/api-error';
import { toast, useToast } from '@/lib/toast';
import { useChange, useChanges, useFailureNotice, useLoad } from '@/ui/kit';
import { said } from '../notices';

/** A call that the test answers. */
function aCall<Answer>() {
  let answer: (value: Answer) => void = () => {};
  let fail: (error: Error) => void = () => {};
  // The executor runs at once, so both functions are replaced before they are returned.
  const promise = new Promise<Answer>((done, failed) => {
    answer = done;
    fail = failed;
  });
  return { promise, answer, fail };
}

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('a failed reload keeps the loaded value, and late answers are dropped', async () => {
  // Used in order: the first load of 'a', three reloads, and the load of 'b', which stays
  // unanswered.
  const calls = Array.from({ length: 5 }, () => aCall<string>());
  let made = 0;
  const load = () => calls[made++]!.promise;
  const { result, rerender } = renderHook(({ id }: { id: string }) => useLoad(id, load), {
    initialProps: { id: 'a' },
  });
  const shown = () => result.current.loaded;
  expect(shown()).toEqual({ kind: 'loading' });
  await act(async () => calls[0]!.fail(new Error('no')));
  expect(shown()).toMatchObject({ kind: 'failed' });

  // With no value to keep, a reload goes back to loading; further down, the one after 'first'
  // keeps it and adds the failure.
  act(() => result.current.reload());
  expect(shown()).toEqual({ kind: 'loading' });
  await act(async () => calls[1]!.answer('first'));
  expect(shown()).toEqual({ kind: 'ready', value: 'first' });
  act(() => result.current.reload());
  await act(async () => calls[2]!.fail(new Error('no')));
  expect(shown()).toEqual({ kind: 'ready', value: 'first', failure: new Error('no') });

  act(() => result.current.reload());
  // Call 3 still belongs to 'a', so its answer is dropped and 'b' goes on loading.
  rerender({ id: 'b' });
  await act(async () => calls[3]!.answer('late'));
  expect(shown()).toEqual({ kind: 'loading' });
});

test('a failed reload shows a notice, unless a more specific one is still shown', async () => {
  const load = jest.fn(async () => 'first');
  const { result } = renderHook(() => {
    const held = useLoad('a', load);
    useFailureNotice(held.loaded);
    return held;
  });
  await act(async () => {});
  load.mockImplementation(() => Promise.reject(new ApiError(0, 'offline')));
  toast('Seeds: No internet connection', 'err');
  // The failure of this reload must not replace the specific notice. Once that has run out, the
  // same failure is shown in general words.
  await act(async () => result.current.reload());
  expect(said()).toBe('Seeds: No internet connection');
  act(() => jest.advanceTimersByTime(3_000));
  await act(async () => result.current.reload());
  expect(said()).toBe('No internet connection');
});

test('a load without an answer fails after half a minute', async () => {
  // This promise never settles, so the failure has to come from the hook's own limit, between 29
  // and 31 seconds; it counts as offline.
  const { result } = renderHook(() => useLoad('a', () => new Promise(() => {})));
  await act(() => jest.advanceTimersByTimeAsync(29_000));
  expect(result.current.loaded).toEqual({ kind: 'loading' });
  await act(() => jest.advanceTimersByTimeAsync(2_000));
  expect(result.current.loaded).toMatchObject({ kind: 'failed', error: { code: 'offline' } });
});

test('only one change runs at a time, and none has effects after its screen is gone', async () => {
  const { result, unmount } = renderHook(() => useChange());
  const change = (call: Promise<unknown>, done = jest.fn()) => {
    // The hook returns a pair: whether a change runs, and the function that starts one.
    act(() => void result.current[1](() => call, { done }));
    return done;
  };
  const first = aCall<string>();
  const done = change(first.promise);
  expect(result.current[0]).toBe(true);
  expect(change(Promise.resolve('second'))).not.toHaveBeenCalled();
  await act(async () => first.answer('ok'));
  expect(done.mock.calls).toEqual([['ok', expect.any(Function)]]);
  expect(result.current[0]).toBe(false);

  const last = aCall<string>();
  change(last.promise);
  unmount();
  await act(async () => last.fail(new Error('no')));
  expect(useToast.getState().notice).toBeNull();
});

test('items of a list can change at the same time without undoing each other', async () => {
  const { result } = renderHook(() => ({
    list: useLoad('a', () => Promise.resolve(['ann', 'bob', 'cid'])),
    changes: useChanges(),
  }));
  await act(async () => {});
  const calls = { ann: aCall(), bob: aCall() };
  const remove = (name: 'ann' | 'bob') =>
    act(() => {
      const { list, changes } = result.current;
      // show() passes the list as it is by then. Filtering the list captured here would bring
      // 'bob' back when the answer for 'ann' comes second.
      const done = () => list.show((shown) => shown.filter((one) => one !== name));
      void changes[1](name, () => calls[name].promise, { done });
    });
  remove('ann');
  remove('bob');
  remove('bob');
  expect([...result.current.changes[0].keys()]).toEqual(['ann', 'bob']);
  await act(async () => {
    calls.bob.answer('ok');
    calls.ann.answer('ok');
  });
  expect(result.current.list.loaded).toEqual({ kind: 'ready', value: ['cid'] });
  expect(result.current.changes[0].size).toBe(0);
});

test('changes "in turn" are saved one after another, each based on the last answer', async () => {
  const sent: { names: string[]; call: ReturnType<typeof aCall<string[]>> }[] = [];
  const save = (names: string[]) => {
    const call = aCall<string[]>();
    sent.push({ names, call });
    return call.promise;
  };
  const load = jest.fn(async () => ['ann', 'bob', 'cid']);
  const { result } = renderHook(() => ({
    list: useLoad('a', load),
    changes: useChanges('in turn'),
  }));
  await act(async () => {});
  const remove = (name: string) =>
    act(async () => {
      const { list, changes } = result.current;
      // edit() hands over the latest list when the turn comes, not when remove is called, so the
      // filter for 'bob' sees the 'dua' that the first answer brought.
      void changes[1](name, () => list.edit((all) => save(all.filter((other) => other !== name))));
    });

  await remove('ann');
  await remove('ann');
  // Waits for 'ann', and is already listed as changing though nothing has been sent for it.
  await remove('bob');
  expect([...result.current.changes[0].keys()]).toEqual(['ann', 'bob']);
  expect(sent.map(({ names }) => names)).toEqual([['bob', 'cid']]);
  await act(async () => sent[0]!.call.answer(['bob', 'cid', 'dua']));
  expect(sent.map(({ names }) => names)).toEqual([
    ['bob', 'cid'],
    ['cid', 'dua'],
  ]);

  // After a failure it is unknown what was saved, so the list is loaded again and takes this
  // result.
  load.mockResolvedValue(['bob', 'dua']);
  await act(async () => sent[1]!.call.fail(new Error('no answer')));
  expect(useToast.getState().notice).not.toBeNull();
  expect(result.current.list.loaded).toEqual({ kind: 'ready', value: ['bob', 'dua'] });
  expect(result.current.changes[0].size).toBe(0);
});

test('a different choice for the same item waits its turn, a repeated one is ignored', async () => {
  const sent: { level: string; call: ReturnType<typeof aCall> }[] = [];
  const { result } = renderHook(() => useChanges());
  const wish = (level: string) =>
    act(async () => {
      const send = () => {
        const call = aCall();
        sent.push({ level, call });
        return call.promise;
      };
      // 'of' names the item and is the key in the map; 'to' is the choice, which tells a repeat
      // from a new wish.
      void result.current[1]({ of: 'trust', to: level }, send);
    });
  const levels = () => sent.map(({ level }) => level);

  await wish('trusted');
  await wish('blocked');
  await wish('blocked');
  expect(levels()).toEqual(['trusted']);
  expect(result.current[0].get('trust')).toBe('blocked'); // shown as waiting
  // Compared with the latest wish, 'blocked', this is no repeat, although 'trusted' was the first
  // one sent.
  await wish('trusted');
  // A failed change doesn't stop those waiting behind it.
  await act(async () => sent[0]!.call.fail(new Error('no answer')));
  await act(async () => sent[1]!.call.answer('ok'));
  expect(levels()).toEqual(['trusted', 'blocked', 'trusted']);
  await act(async () => sent[2]!.call.answer('ok'));
  expect(result.current[0].size).toBe(0);
});

// 0 stands for no answer, so the change may have been saved, and 404 shows that the list is out of
// date. A 409 is a clear refusal, which leaves the list as it was.
test.each([
  ['whose answer was lost reloads the shown list', 0, ['ann']],
  ['of a missing item reloads the shown list', 404, ['ann']],
  ['that was refused keeps the shown list', 409, ['ann', 'bob']],
])('a change %s', async (_, status, shown) => {
  const load = jest.fn(async () => ['ann', 'bob']);
  const { result } = renderHook(() => ({ list: useLoad('a', load), change: useChange()[1] }));
  await act(async () => {});
  // The two hooks share no argument here. A reload shows by 'bob' being gone.
  load.mockResolvedValue(['ann']);
  await act(() => result.current.change(() => Promise.reject(new ApiError(status, 'some_code'))));
  expect(result.current.list.loaded).toEqual({ kind: 'ready', value: shown });
});

test('a failed change shows no notice after its screen was left', async () => {
  let leave = () => {};
  // isFocused stays true, as if the user had come back, so the hook has to notice the event of
  // leaving itself.
  const screen = {
    isFocused: () => true,
    addListener: (_event: string, left: () => void) => {
      leave = left;
      return () => {};
    },
  };
  const wrapper = ({ children }: { children: ReactNode }) => (
    <NavigationContext value={screen as never}>{children}</NavigationContext>
  );
  const { result } = renderHook(() => useChange(), { wrapper });
  const fails = async (meanwhile = () => {}) => {
    useToast.setState({ notice: null });
    const call = aCall();
    act(() => void result.current[1](() => call.promise));
    meanwhile();
    await act(async () => call.fail(new Error('no')));
    return useToast.getState().notice;
  };
  expect(await fails()).toMatchObject({ kind: 'err' });
  expect(await fails(() => leave())).toBeNull(); // even if the user has come back
});
