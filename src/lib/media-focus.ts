/** Lets only one player play at a time: a player that takes the focus pauses the one before. */
export interface Player {
  pause(): unknown;
}

let holder: Player | undefined;
let requests = 0;
/** `refuse` tells the user why nothing can be played. */
const locks = new Set<{ refuse?: () => void }>();

async function pause(player: Player | undefined): Promise<void> {
  try {
    await player?.pause();
  } catch {
    // the player has lost the focus anyway
  }
}

function releaseHolder(): void {
  const old = holder;
  holder = undefined;
  void pause(old);
}

/** Call it before playing, and again when the platform reports playback. False: don't play. */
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

/** Call it when the player is removed. */
export function dropMediaFocus(player: Player): void {
  if (holder === player) holder = undefined;
}

/** Pauses the current player and cancels requests for media that are still loading. */
export function pauseAllMedia(): void {
  requests += 1;
  releaseHolder();
}

/** Blocks all playback until the returned function is called, such as during a voice recording. */
export function lockMedia(refuse?: () => void): () => void {
  pauseAllMedia();
  const lock = { refuse };
  locks.add(lock);
  return () => void locks.delete(lock);
}

/** Returns a ticket for media that must be fetched before playing. */
export function newMediaRequest(): number {
  requests += 1;
  return requests;
}

/** Whether the user hasn't asked for other media since. */
export const isLatestMediaRequest = (ticket: number): boolean => ticket === requests;
