import { useRef } from 'react';
import { useHubEvents } from '../../common/use-hub-events';
import { askFirst, type Loaded, useLoad, useNamedChange } from '../../kit';

/** Something that is done only after another question. */
interface Deed {
  /** Tells it from all others. */
  id: string;
  title: string;
  /** Whom or what it is about. */
  about: string;
  /** What else has to be known before it is done; null when there is nothing. */
  warning?: () => Promise<string | null>;
  isDestructive?: boolean;
  work: () => Promise<unknown>;
}

export interface Supervision<Value> {
  /** After a failure nothing older is shown: who decides about others must see how things are. */
  loaded: Loaded<Value>;
  retry: () => void;
  /** Something is being changed; nothing else can be meanwhile. */
  isBusy: boolean;
  /** The deed that is under way, from the press on; `MORE` while more is loaded. */
  running: string | null;
  /** Does it and shows how things are then. */
  change: (work: () => Promise<unknown>) => void;
  askAndChange: (deed: Deed) => void;
  /** Adds to what is shown, unless it is replaced meanwhile. */
  extend: (more: () => Promise<(shown: Value) => Value>) => void;
}

export const MORE = 'more';

/** What the team watches over, kept up to date: also when a recorder has been found in a chat that `concerns` it. */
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
        // What was done is done: when it can't be shown, that is told as a load that failed.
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
