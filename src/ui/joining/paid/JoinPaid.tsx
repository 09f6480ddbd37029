import { useEffect, useState } from 'react';
import { t } from '@/i18n';
import { followJoin, isChatId } from '@/lib/discovery';
import { router } from '@/lib/navigation';
import { isSettled } from '@/lib/shell/guards';
import { forgetJoin } from '@/lib/shell/saved-links';
import { useStore } from '@/lib/store';
import { Empty, Header, Screen, ScreenAwaited, useLoad, useVisit } from '../../kit';
import { emailHref } from '../../sign-in/awaited-address';
import { type Landing, joinAfterPayment, type Obstacle, sessionEmail } from './landing';
import { NotYetIn } from './NotYetIn';

export interface JoinPaidProps {
  /** The community's id. */
  id: string;
  /** The payment session in the link. */
  session?: string;
}

/** The screen that opens after paying for a membership. */
export function JoinPaid({ id, session }: JoinPaidProps) {
  const isSignedIn = useStore(isSettled);
  const isCommunity = isChatId(id);
  useSignInFirst(isCommunity, session);

  const [attempt, setAttempt] = useState(0);
  const tryAgain = () => setAttempt(attempt + 1);
  const key = isSignedIn && isCommunity ? [id, session, attempt].join(' ') : null;
  const { loaded, reload } = useLoad(key, async () => {
    const landing = await joinAfterPayment(id, session);
    forgetJoin(); // the server has answered
    return landing;
  });
  const obstacle = useWayOn(id, loaded.kind === 'ready' ? loaded.value : null);

  return (
    <Screen>
      <Header />
      {!isCommunity ? (
        <Empty icon="alert" title={t('private.unavailableChat')} />
      ) : obstacle ? (
        <NotYetIn id={id} session={session} obstacle={obstacle} onTryAgain={tryAgain} />
      ) : (
        <ScreenAwaited loaded={loaded} retry={reload} />
      )}
    </Screen>
  );
}

/**
 * Sends buyers without an account to the sign-in with the address that they paid with. After that,
 * they return here.
 */
function useSignInFirst(isCommunity: boolean, session?: string) {
  const isSignedOut = useStore(({ authed }) => !authed);
  const visit = useVisit();
  useEffect(() => {
    const stays = isSignedOut && isCommunity ? visit() : null;
    if (!stays) return undefined;
    let isWanted = true;
    void sessionEmail(session).then((email) =>
      router.run(
        (bound) => bound.replace(emailHref(email)),
        () => isWanted && stays(),
      ),
    );
    return () => {
      isWanted = false;
    };
  }, [isCommunity, isSignedOut, session, visit]);
}

/** Opens the next step in place of this screen, or returns what is in the way. */
function useWayOn(id: string, landing: Landing | null): Obstacle | null {
  const visit = useVisit();
  const next = landing?.kind === 'next' ? landing.outcome : null;
  useEffect(() => {
    const stays = next && visit();
    if (stays) void followJoin(id, next, 'step', stays);
  }, [id, next, visit]);
  return landing?.kind === 'next' ? null : landing;
}
