import { useFocusEffect } from 'expo-router/react-navigation';
import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import { t } from '@/i18n';
import { router } from '@/lib/navigation';
import type { MessageRecord } from '@/lib/records';
import { pendingJump, useStore } from '@/lib/store';
import { isSafeSeq } from '@/lib/store/window/window-rules';
import { toast } from '@/lib/toast';
import { useVisit } from '../kit/screen/use-visit';
import { rowOfSeq } from './timeline-rows';
import type { Timeline } from './use-timeline';
import type { Viewport } from './viewport';

/** Parses a message's `seq` from the address. */
export function readSeq(value: unknown): number | undefined {
  const seq = value === '' || value == null ? NaN : Number(value);
  return isSafeSeq(seq) ? seq : undefined;
}

export type RouteJump = 'wait' | 'flash' | 'jump' | 'unavailable';

interface RouteTarget {
  seq: number;
  /** The screen was opened for this message. */
  isInitial: boolean;
  isScoped: boolean;
  isLoaded: boolean;
  hasFailed: boolean;
  windowAnchor: number | null;
  entryAnchor: string | undefined;
  hasStartingRow: boolean;
}

/** What to do about the message that the address names. */
export function routeJump(target: RouteTarget): RouteJump {
  const { seq, isInitial, isScoped, windowAnchor, hasStartingRow } = target;
  if (!target.isLoaded || target.hasFailed) return 'wait';
  if (!isScoped && isInitial && windowAnchor === seq && hasStartingRow) return 'flash';
  if (isScoped || !isInitial || target.entryAnchor !== 'seq') return 'jump';
  return 'unavailable'; // the store fell back to the newest messages
}

interface RequestedMessage {
  chatId: string;
  /** The message in the screen's address. */
  seq: number | undefined;
  timeline: Timeline;
  isScoped: boolean;
  viewport: Viewport;
  onReply: (message: MessageRecord) => void;
}

/** Jumps to the message that the address or another screen asked for. */
export function useRequestedMessage({
  chatId,
  seq,
  timeline,
  isScoped,
  viewport,
  onReply,
}: RequestedMessage) {
  const visit = useVisit();
  const forgetSeq = useEffectEvent(() => {
    const isHere = visit();
    if (isHere) router.run((bound) => bound.setParams({ seq: undefined }), isHere);
  });
  /** The message that the screen was opened for, until it has been dealt with. */
  const initial = useRef(seq);
  const handled = useRef<number>(undefined);
  // In its first frame a new screen still sees the chat's state as another screen left it.
  const [hasEntered, setEntered] = useState(seq === undefined);
  useEffect(() => {
    const frame = requestAnimationFrame(() => setEntered(true));
    return () => cancelAnimationFrame(frame);
  }, []);
  const { hasFailed, windowAnchor, entryAnchor, settings, rows } = timeline;
  const isLoaded = settings !== undefined && hasEntered;
  const hasStartingRow = settings?.start !== undefined;
  useEffect(() => {
    if (seq === undefined) handled.current = undefined;
    if (seq === undefined || seq === handled.current) return;
    const isInitial = seq === initial.current;
    const what = routeJump({
      seq,
      isInitial,
      isScoped,
      isLoaded,
      hasFailed,
      windowAnchor,
      entryAnchor,
      hasStartingRow,
    });
    if (what === 'wait') return;
    handled.current = seq;
    initial.current = undefined;
    // Clears the parameter, so that the same link works again.
    forgetSeq();
    if (what === 'flash') viewport.flashEntry(seq);
    else if (what === 'jump') void viewport.runJump(seq, !isInitial);
    else toast(t('chat.messageUnavailable'));
  }, [seq, isScoped, isLoaded, hasFailed, windowAnchor, entryAnchor, hasStartingRow, viewport]);

  const latest = useRef({ rows, onReply });
  useEffect(() => {
    latest.current = { rows, onReply };
  });
  useFocusEffect(
    useCallback(() => {
      if (pendingJump.chatId !== chatId) return undefined;
      const { seq: wanted, reply } = pendingJump;
      pendingJump.chatId = null;
      const { rows: shown } = latest.current;
      const row = typeof wanted === 'number' ? shown[rowOfSeq(shown, wanted)] : undefined;
      if (reply && row?.type === 'msg') {
        latest.current.onReply(row.m);
        return undefined;
      }
      let isHere = true;
      const jump = async () => {
        const target = await wanted;
        if (!isHere || !target) return;
        // A message just posted scrolls into view by itself if the list is at its end.
        if (typeof wanted !== 'number' && viewport.isAtLatest()) return viewport.flashEntry(target);
        if (!(await viewport.runJump(target)) || !reply) return;
        const held = useStore.getState().msgs[chatId] ?? [];
        const message = held.find((one) => one.seq === target && one.kind !== 'deleted');
        if (message) latest.current.onReply(message);
      };
      const frame = requestAnimationFrame(() => void jump());
      return () => {
        isHere = false;
        cancelAnimationFrame(frame);
      };
    }, [chatId, viewport]),
  );
}
