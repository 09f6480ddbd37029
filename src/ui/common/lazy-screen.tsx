import { type ComponentType, useRef, useState } from 'react';
import { t, type TextKey } from '@/i18n';
import { inTime } from '@/lib/ask';
import { missingCode, renewPage } from '@/lib/missing-code';
import { Header, Screen, ScreenAwaited, useLoad } from '../kit';

const fetchCode = <Code,>(load: () => Promise<Code>): Promise<Code> =>
  inTime(load()).catch((error: unknown) => {
    throw missingCode(error);
  });

type LazyScreen<Props> = ComponentType<Props> & {
  /** Loads the code ahead, for a screen that most visits lead to. */
  fetchAhead: () => Promise<unknown>;
};

/**
 * A screen whose code loads on the first visit, so that the app opens sooner. For route files:
 *
 *   const Body = lazyScreen(async () => (await import('@/ui/polls/NewPoll')).NewPoll, 'poll.newPollNew');
 */
export function lazyScreen<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  /** The header's title while the code loads. */
  title?: TextKey | ((props: Props) => string | undefined),
): LazyScreen<Props> {
  const arrived: { Body?: ComponentType<Props> } = {};
  const fetchAhead = async () => {
    arrived.Body ??= await load();
    return arrived;
  };

  function LazyScreen(props: Props) {
    const [known] = useState(arrived);
    const isPressed = useRef(false);
    const { loaded, reload } = useLoad(known.Body ? null : 'code', async () => {
      const mayRenew = isPressed.current;
      isPressed.current = false;
      try {
        return await fetchCode(fetchAhead);
      } catch (error) {
        if (mayRenew) await renewPage();
        throw error;
      }
    });
    const { Body } = loaded.kind === 'ready' ? loaded.value : known;
    if (Body) return <Body {...props} />;
    const retry = () => {
      isPressed.current = true;
      reload();
    };
    return (
      <Screen>
        <Header title={typeof title === 'function' ? title(props) : title && t(title)} />
        <ScreenAwaited loaded={loaded} retry={retry} />
      </Screen>
    );
  }
  return Object.assign(LazyScreen, { fetchAhead });
}
