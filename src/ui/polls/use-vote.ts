import { useRef, useState } from 'react';
import { getToken } from '@/lib/api';
import { errText } from '@/lib/error-texts';
import type { MessageRecord, PollOptionId } from '@/lib/records';
import { votePoll } from '@/lib/store';
import { toast } from '@/lib/toast';

/** Lets the user vote on one poll. */
export function useVote(chatId: string, m: MessageRecord) {
  /** What is chosen and not yet counted. */
  const [ticked, setTicked] = useState<readonly PollOptionId[]>([]);
  const [isVoting, setIsVoting] = useState(false);
  /** A ref, because a second tap may come before the card is drawn again. */
  const isUnderWay = useRef(false);

  async function send(options: readonly PollOptionId[]): Promise<void> {
    if (isUnderWay.current || options.length === 0) return;
    isUnderWay.current = true;
    setIsVoting(true);
    const session = getToken();
    try {
      await votePoll(chatId, m, options);
      setTicked([]);
    } catch (error) {
      // Several choices stay, to be sent again. A single one would look as if it had been counted.
      if (!m.poll?.multiple) setTicked([]);
      // Shown even if the card is no longer on screen: the user believes that they have voted.
      if (getToken() === session) toast(errText(error), 'err');
    } finally {
      isUnderWay.current = false;
      setIsVoting(false);
    }
  }

  /** Chooses an option. If only one can be chosen, this votes for it. */
  function choose(option: PollOptionId): void {
    if (isUnderWay.current) return;
    if (!m.poll?.multiple) {
      setTicked([option]);
      void send([option]);
      return;
    }
    setTicked((old) =>
      old.includes(option) ? old.filter((one) => one !== option) : [...old, option],
    );
  }

  return { ticked, isVoting, choose, send: () => void send(ticked) };
}
