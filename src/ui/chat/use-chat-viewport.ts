import { useFocusEffect } from 'expo-router';
import { useCallback, useLayoutEffect, useRef, useState } from 'react';
import type { ChatDateHandle } from './ChatDateChip';
import type { ChatJumpControlsHandle } from './ChatJumpControls';
import type { Direction } from './timeline-model';
import { createViewport, type ViewportInput } from './viewport';

/** What the reader sees of a chat: one viewport for the life of the screen. */
export function useChatViewport(chatId: string, input: ViewportInput) {
  const controlsRef = useRef<ChatJumpControlsHandle>(null);
  const dateRef = useRef<ChatDateHandle>(null);
  const [slide, setSlide] = useState<Direction>(0);
  const [seeking, setSeeking] = useState<Direction>(0);
  const [viewport] = useState(() =>
    createViewport(chatId, input, {
      slide: setSlide,
      seeking: setSeeking,
      controls: (show, canReturn) => controlsRef.current?.update(show, canReturn),
      revealDate: (day, time) => dateRef.current?.reveal(day, time),
      hideDate: () => dateRef.current?.hide(true),
    }),
  );

  const { rows, revision, scope, atEnd, exitScope } = input;
  useLayoutEffect(() => {
    viewport.bind({ rows, revision, scope, atEnd, exitScope });
  }, [viewport, rows, revision, scope, atEnd, exitScope]);
  useFocusEffect(useCallback(() => viewport.focus(), [viewport]));

  return { viewport, controlsRef, dateRef, slide, seeking };
}
