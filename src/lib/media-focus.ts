/** Only one thing plays at a time. Whoever wants to play takes the focus; the player before is paused. */
export interface Player {
  pause(): unknown;
}

let holder: Player | undefined;
let requests = 0;
/** Each with what to tell those who want to play something all the same. */
const locks = new Set<{ refuse?: () => void }>();

async function pause(player: Player | undefined): Promise<void> {
  try {
    await player?.pause();
  } catch {
    // it has lost the focus all the same
  }
}

function releaseHolder(): void {
  const old = holder;
  holder = undefined;
  void pause(old);
}

/** To be asked before playing, and again when the platform reports that it plays. */
export function takeMediaFocus(player: Player): boolean {
  if (locks.size > 0) {
    void pause(player);
    locks.forEach(({ refuse }) => refuse?.());
    return false;
  }
  if (holder !== player) releaseHolder();
  holder = player;
  return true;
}

/** For a player that goes away. */
export function dropMediaFocus(player: Player): void {
  if (holder === player) holder = undefined;
}

/** Pauses what plays, and outdates what is about to. */
export function pauseAllMedia(): void {
  requests += 1;
  releaseHolder();
}

/** Nothing plays until the answered function is called, as while a voice message is recorded. */
export function lockMedia(refuse?: () => void): () => void {
  pauseAllMedia();
  const lock = { refuse };
  locks.add(lock);
  return () => void locks.delete(lock);
}

/** A ticket for playing something that must be fetched first. */
export function newMediaRequest(): number {
  requests += 1;
  return requests;
}

/** Whether the user has asked for nothing else meanwhile. */
export const isLatestMediaRequest = (ticket: number): boolean => ticket === requests;
