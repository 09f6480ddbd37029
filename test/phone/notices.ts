import { type Notice, useToast } from '@/lib/toast';

let last: Notice | null = null;
useToast.subscribe(({ notice }) => {
  last = notice ?? last;
});

/** The last notice in this test, even if it has ended: a busy machine may look that late. */
export const lastNotice = (): Notice | null => last;
export const said = (): string | undefined => last?.text;

export function forgetNotices(): void {
  useToast.setState({ notice: null });
  last = null;
}
beforeEach(forgetNotices);

/** Resolves as soon as the notice shows. For notices that are soon replaced. */
export const untilSaid = (text: RegExp): Promise<void> =>
  new Promise((resolve) => {
    const stop = useToast.subscribe(({ notice }) => {
      if (!notice || !text.test(notice.text)) return;
      stop();
      resolve();
    });
  });
