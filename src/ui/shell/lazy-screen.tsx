import { type ComponentType, useState } from 'react';
import { t, type TextKey } from '@/i18n';
import { ApiError } from '@/lib/api-error';
import { useStore } from '@/lib/store';
import { Header, Screen, ScreenAwaited, useLoad } from '../kit';

/** Code that doesn't come without a connection is missed for that reason. */
const fetchCode = <Code,>(load: () => Promise<Code>): Promise<Code> =>
  load().catch((error: unknown) => {
    throw useStore.getState().online ? error : new ApiError(0, 'offline');
  });

/**
 * A screen whose code comes with the first visit, so that the app itself opens sooner. For route files:
 *
 *   const Body = lazyScreen(async () => (await import('../polls/NewPoll')).NewPoll, 'poll.newPollNew');
 */
export function lazyScreen<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  /** Of the header while it is awaited. */
  title?: TextKey,
): ComponentType<Props> {
  const arrived: { Body?: ComponentType<Props> } = {};

  return function LazyScreen(props: Props) {
    const [known] = useState(arrived);
    const { loaded, reload } = useLoad(known.Body ? null : 'code', async () => {
      arrived.Body = await fetchCode(load);
      return arrived;
    });
    const { Body } = loaded.kind === 'ready' ? loaded.value : known;
    if (Body) return <Body {...props} />;
    return (
      <Screen>
        <Header title={title && t(title)} />
        <ScreenAwaited loaded={loaded} retry={reload} />
      </Screen>
    );
  };
}
