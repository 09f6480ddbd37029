/*
 * Loads the requests to join a chat and sends the decisions about them. A decision goes from
 * `decide` through `change`, which is keyed by the request's id, to `sendDecision`, which wraps
 * the call in `once`. The same `loadRequests` fills the list and serves as a check for the
 * decision. When a decision is done, its request leaves the list at once, and then the list and
 * the store are fetched again.
 */
import { t } from '@/i18n';
import { localizeDisplayName } from '@/i18n/server';
import { ApiError } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import { decision } from '@/lib/deeds';
import { once } from '@/lib/doubt';
import { errText } from '@/lib/error-texts';
import type { JoinRequestRecord } from '@/lib/records';
import { sync } from '@/lib/store';
import { toast } from '@/lib/toast';
import type { CommunityRights } from '../../common/community-rights';
import { tellUndecided } from '../../common/tell-undecided';
import { failureOf, useChanges, useLoad } from '../../kit';

async function loadRequests(chatId: string): Promise<JoinRequestRecord[]> {
  const answer = await ask('GET /chats/:id/requests', { id: chatId });
  return answer.requests;
}

/**
 * Sends a decision together with the means to check what became of it. For an approval that is the
 * list of requests and `isMember`; for a refusal it is the list alone, as no membership results
 * from it.
 */
function sendDecision(chatId: string, { id, username }: JoinRequestRecord, approve: boolean) {
  const isMember = async () => {
    // Without a username there is nothing to search for, so membership can't be confirmed.
    if (!username) return false;
    const query = { q: username };
    const { members } = await ask('GET /chats/:id/members', { id: chatId, query });
    // Compares the whole username, so that a member who merely resembles the search, such as
    // "anna2" for "anna", doesn't count.
    return members.some((member) => member.username === username);
  };
  return once(
    'POST /chats/:id/requests/:rid',
    { id: chatId, rid: id, body: { approve } },
    decision(
      `request to ${chatId}`,
      id,
      () => loadRequests(chatId),
      approve ? isMember : undefined,
    ),
  );
}

/** The requests to join, for those who may decide about them. */
export function useJoinRequests(chatId: string, rights: CommunityRights) {
  // Both rights are needed. Without them the key for loading is null, and the hook returns no
  // requests and no error, whatever was loaded before.
  const mayDecide = rights.isJoined && rights.canApprove;
  const { loaded, reload, show } = useLoad(mayDecide ? chatId : null, () => loadRequests(chatId));
  const [deciding, change] = useChanges();
  const failure = failureOf(loaded);

  const decide = (request: JoinRequestRecord, approve: boolean) => {
    const { id, name } = request;
    void change(id, () => sendDecision(chatId, request, approve), {
      done: (_, stays) => {
        // Takes the request out before the reload answers, so it doesn't show again in the
        // meantime. This and the sync happen even if the user has left; the message below doesn't.
        show((others) => others.filter((one) => one.id !== id));
        reload();
        void sync(true);
        if (!stays()) return;
        toast(
          approve
            ? t('chat.info.wasAddedToTheGroup', { name: localizeDisplayName(name) })
            : t('chat.info.requestDeclinedId'),
        );
      },
      failed: (error, stays) => {
        // Somebody else of the team has decided it.
        const isDecided = error instanceof ApiError && error.status === 404;
        if (stays()) tellUndecided(error);
        // A status above 0 means that the server has answered, so the list may be out of date. A
        // 404 thus causes a reload and a sync, a 500 just a reload, and an error without a status
        // neither.
        if (error instanceof ApiError && error.status > 0) reload();
        if (isDecided) void sync(true); // the chat may have a new member
      },
    });
  };
  return {
    requests: mayDecide && loaded.kind === 'ready' ? loaded.value : [],
    /** The requests whose decision is being sent. They are hidden, and come back if it fails. */
    deciding,
    decide,
    error: mayDecide && failure ? errText(failure) : null,
    reload,
  };
}

export type JoinRequests = ReturnType<typeof useJoinRequests>;
