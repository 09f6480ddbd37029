/*
 * Resolves a short link to an id and then replaces this screen with the user's or group's screen.
 * A refusal from the server ends the attempt with a toast and a move to the chats, while any other
 * failure stays here with a retry.
 */
import { useEffect, useEffectEvent } from 'react';
import { isRefusal } from '@/lib/api-error';
import { resolveShortLink, type ShortLinkKind } from '@/lib/discovery';
import { errText } from '@/lib/error-texts';
import { goToChats, router } from '@/lib/navigation';
import { screenOf } from '@/lib/screens';
import { toast } from '@/lib/toast';
import { Header, Screen, SettingsLoadState, useLoad, useVisit } from '../kit';

interface OpenLinkProps {
  kind: ShortLinkKind;
  name: string;
  /** The chat in which the person was mentioned. */
  chatId?: string;
}

/** Shown while a link to a community or a person is looked up. Then its target opens. */
export function OpenLink({ kind, name, chatId }: OpenLinkProps) {
  const { loaded, reload } = useLoad(`${kind}/${name}`, () => resolveShortLink(kind, name));
  const found = loaded.kind === 'ready' ? loaded.value : null;
  const error = loaded.kind === 'failed' ? loaded.error : null;
  // A refusal is the server's own answer, so the view hides it from the retry state and leaves it
  // to giveUp.
  const leadsNowhere = isRefusal(error);

  const visit = useVisit();
  // As an effect event it reads the latest kind and chatId, yet a change in them doesn't open the
  // target again: only a new id does.
  const open = useEffectEvent((id: string) => {
    const stays = visit();
    const target =
      kind === 'u' ? screenOf('user', id, chatId ? { chatId } : {}) : screenOf('group', id);
    if (stays) router.run((bound) => bound.replace(target), stays);
  });
  useEffect(() => {
    if (found !== null) open(found);
  }, [found]);

  const giveUp = useEffectEvent(() => {
    const stays = visit();
    if (!stays) return;
    toast(errText(error), 'err');
    goToChats(stays);
  });
  useEffect(() => {
    if (leadsNowhere) giveUp();
  }, [leadsNowhere]);

  return (
    <Screen>
      <Header />
      <SettingsLoadState
        error={error === null || leadsNowhere ? null : errText(error)}
        retry={reload}
      />
    </Screen>
  );
}
