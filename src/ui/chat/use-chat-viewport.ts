/*
 * Builds one viewport for a mounted screen, hands it new list data after the renders that change
 * it, and connects it to the screen's focus. The viewport answers in two ways: slide, seeking and
 * the freed top set React state and so redraw the screen, while the date chip and jump controls
 * are driven through refs without such a redraw.
 */
import { useFocusEffect } from 'expo-router/react-navigation';
import { createRef, useCallback, useLayoutEffect, useState } from 'react';
import type { ChatDateHandle } from './ChatDateChip';
import type { ChatJumpControlsHandle } from './ChatJumpControls';
import type { Direction } from './timeline-model';
import { createViewport, type ViewportInput } from './viewport';

type Move = (direction: Direction) => void;

function makeView(
  chatId: string,
  input: ViewportInput,
  slide: Move,
  seeking: Move,
  freeTop: () => void,
) {
  const controlsRef = createRef<ChatJumpControlsHandle>();
  const dateRef = createRef<ChatDateHandle>();
  const viewport = createViewport(chatId, input, {
    slide,
    seeking,
    freeTop,
    // Calls that come while the controls aren't mounted are dropped.
    controls: (show, canReturn) => controlsRef.current?.update(show, canReturn),
    revealDate: (day, time) => dateRef.current?.reveal(day, time),
    hideDate: () => dateRef.current?.hide(true),
  });
  return { viewport, controlsRef, dateRef };
}

/** Creates one viewport for the life of the screen. */
export function useChatViewport(chatId: string, input: ViewportInput) {
  const [slide, setSlide] = useState<Direction>(0);
  const [seeking, setSeeking] = useState<Direction>(0);
  const [isTopFree, setTopFree] = useState(false);
  // The initialiser runs once, so a later `chatId` doesn't reach the viewport; newer input does,
  // through `bind`.
  const [view] = useState(() =>
    makeView(chatId, input, setSlide, setSeeking, () => setTopFree(true)),
  );
  const { viewport } = view;

  const { rows, revision, scope, atEnd, hasNewer, hiddenEnd, start, covered, exitScope } = input;
  // Runs before the paint. A field left out of the dependencies would reach the viewport late.
  useLayoutEffect(() => {
    viewport.bind({ rows, revision, scope, atEnd, hasNewer, hiddenEnd, start, covered, exitScope });
  }, [viewport, rows, revision, scope, atEnd, hasNewer, hiddenEnd, start, covered, exitScope]);
  useFocusEffect(useCallback(() => viewport.focus(), [viewport]));

  return { ...view, slide, seeking, isTopFree };
}
