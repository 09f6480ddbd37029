import { type Notice, useToast } from '@/lib/toast';

let last: Notice | null = null;
useToast.subscribe(({ notice }) => {
  last = notice ?? last;
});

/** What was said last in this test, also once its time is over: a busy machine may look only then. */
export const lastNotice = (): Notice | null => last;
export const said = (): string | undefined => last?.text;

export function forgetNotices(): void {
  useToast.setState({ notice: null });
  last = null;
}
beforeEach(forgetNotices);

/** For what soon gives way to something else: resolves in the moment in which it is said. */
export const untilSaid = (text: RegExp): Promise<void> =>
  new Promise((resolve) => {
    const stop = useToast.subscribe(({ notice }) => {
      if (!notice || !text.test(notice.text)) return;
      stop();
      resolve();
    });
  });
