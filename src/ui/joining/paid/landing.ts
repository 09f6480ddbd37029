import { isRefusal } from '@/lib/api-error';
import { ask, inTime } from '@/lib/ask';
import { isLinkToken, joinChat, type JoinOutcome } from '@/lib/discovery';

/** What keeps a buyer out of the community. */
export type Obstacle =
  | { kind: 'banned' }
  /** The server doesn't know the subscription yet, or refuses. `paid`: the payment's address. */
  | { kind: 'not_active'; paid: string | null; refusal?: unknown };

/** The next step is opened at once. */
export type Landing = Obstacle | { kind: 'next'; outcome: JoinOutcome };

/** The address is only a help, so a slow connection mustn't delay the user. */
const LOOK_UP_MS = 8_000;

/** The address that a payment was made with; null if it is unknown. */
export async function sessionEmail(session?: string): Promise<string | null> {
  if (!isLinkToken(session)) return null;
  const asked = ask('GET /pay/session/:session', { session });
  const answer = await inTime(asked, LOOK_UP_MS).catch(() => null);
  return answer?.email || null;
}

/** Lets the buyer in, or returns what is in the way. */
export async function joinAfterPayment(chatId: string, session?: string): Promise<Landing> {
  let refusal: unknown;
  try {
    const outcome = await joinChat(chatId, {});
    const { kind } = outcome;
    if (kind === 'banned') return { kind };
    if (kind === 'member' || kind === 'join_form' || kind === 'needs_verify') {
      return { kind: 'next', outcome };
    }
  } catch (error) {
    if (!isRefusal(error)) throw error;
    refusal = error;
  }
  return { kind: 'not_active', paid: await sessionEmail(session), refusal };
}
