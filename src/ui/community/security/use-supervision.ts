import { useRef } from 'react';
import { useHubEvents } from '../../common/use-hub-events';
import { askFirst, type Loaded, useLoad, useNamedChange } from '../../kit';

/** An action that needs a confirmation. */
interface Deed {
  /** Unique among all actions. */
  id: string;
  title: string;
  /** The person or device that it concerns. */
  about: string;
  /** Returns a warning for the question, or null. */
  warning?: () => Promise<string | null>;
  isDestructive?: boolean;
  work: () => Promise<unknown>;
}

export interface Supervision<Value> {
  /** Older data isn't shown after a failure: the team's decisions need the current state. */
  loaded: Loaded<Value>;
  retry: () => void;
  /** A change is running, and blocks all others. */
  isBusy: boolean;
  /** The id of the running action, or `MORE` while more is loading. */
  running: string | null;
  /** Runs the change, then shows the new state. */
  change: (work: () => Promise<unknown>) => void;
  askAndChange: (deed: Deed) => void;
  /** Adds to what is shown, unless that was replaced meanwhile. */
  extend: (more: () => Promise<(shown: Value) => Value>) => void;
}

export const MORE = 'more';

/**
 * The data that the team supervises, and the changes to it. Loads again when a recorder is found in
 * a chat that `concerns` it.
 */
export function useSupervision<Value>(
  key: string,
  load: () => Promise<Value>,
  concerns: (chatId: unknown) => boolean,
): Supervision<Value> {
  const underWay = useRef(0);
  const loadNow = async () => {
    underWay.current += 1;
    try {
      return await load();
    } finally {
      underWay.current -= 1;
    }
  };
  const { loaded, reload, show } = useLoad(key, loadNow, { untilFailed: true });

  useHubEvents(({ type, chat_id }) => {
    if (type === 'security_capture' && concerns(chat_id)) reload();
  });

  const [running, begin] = useNamedChange();
  const change = (work: () => Promise<unknown>, id = '') =>
    void begin(
      id,
      async () => {
        await work();
        return load().catch(() => null);
      },
      {
        // The change has succeeded. If the new state can't be loaded, that shows as a failed load.
        done: (value) => (value === null || underWay.current > 0 ? reload() : show(value)),
      },
    );

  return {
    loaded,
    retry: reload,
    isBusy: running !== null,
    running,
    change,
    askAndChange: ({ id, title, about, warning, isDestructive, work }) => {
      const style = isDestructive ? 'destructive' : undefined;
      const askNow = async (more?: string | null) => {
        const question = more ? `${about}\n\n${more}` : about;
        if (await askFirst(title, question, { text: title, style })) change(work, id);
      };
      if (warning) void begin(id, warning, { done: (more) => void askNow(more) });
      else void askNow();
    },
    extend: (more) =>
      void begin(MORE, more, {
        done: (join) => {
          if (underWay.current === 0) show(join);
        },
      }),
  };
}
