import { getToken } from '../../api';
import { receivePerfHubEvent } from '../../perf';
import { PERF_LOCAL } from '../../perf-switch';
import { sync } from '../chats/sync';
import { hubOpened } from '../events';
import { publish, state } from '../state';
import { receiveHubEvent } from './hub-events';
import { areSocketsOn, socketLine } from './socket-line';

/** Keeps the connection alive through routers that drop silent ones. */
const PING_MS = 45_000;
/** A recent sync isn't repeated within this time. */
const RECENT_SYNC_MS = 5_000;
/** The close code after which the server wants no reconnection. */
const STAY_AWAY = 4001;

let pings: ReturnType<typeof setInterval> | undefined;
let catchUp: ReturnType<typeof setTimeout> | undefined;

function stopTimers(): void {
  clearInterval(pings);
  clearTimeout(catchUp);
}

/** The one socket that serves all chats of the account. */
const line = socketLine('/ws', {
  finalCode: STAY_AWAY,
  onOpen() {
    if (!state().online) publish({ online: true });
    stopTimers();
    pings = setInterval(() => line.send({ type: 'ping' }), PING_MS);
    hubOpened.emit();
    // A recent sync may lack events from just before this socket opened.
    catchUp = setTimeout(() => void sync(), RECENT_SYNC_MS);
  },
  onFrame(frame) {
    if (PERF_LOCAL && receivePerfHubEvent(frame)) return;
    receiveHubEvent(frame);
  },
  onClose(code) {
    stopTimers();
    if (code !== STAY_AWAY && state().online) publish({ online: false });
  },
});

/** Opens the account socket for the current session, unless it is open or connecting. */
export function connectHub(): void {
  if (areSocketsOn() && getToken() !== null) line.connect();
}

export const isHubOpen = (): boolean => line.isOpen();

export function closeHub(code?: number, reason?: string): void {
  stopTimers();
  line.close(code, reason);
}
