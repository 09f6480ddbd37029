import { NavigationContext, useFocusEffect } from 'expo-router/react-navigation';
import { useCallback, useContext, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { enterChat } from '@/lib/store';

/** Fallback: the page has no event for a transition's end, and cancelled transitions send none. */
const TRANSITION_MS = 450;

interface TransitionGate {
  /** Resolves after the screen's transition; requests wait for it. */
  passed: Promise<void>;
  open: () => void;
}

function transitionGate(): TransitionGate {
  let open = () => {};
  const passed = new Promise<void>((resolve) => (open = resolve));
  return { passed, open };
}

type ScreenEvents = {
  addListener: (
    type: 'transitionEnd',
    listener: (event: { data?: { closing?: boolean } }) => void,
  ) => () => void;
};

/**
 * Keeps the chat open in the store while its screen is mounted, and reopens it after another chat
 * was opened in between. `inPlace`: there is no transition to wait for.
 */
export function useChatEntry(id: string, seq: number | undefined, inPlace: boolean): Promise<void> {
  const navigation = useContext(NavigationContext) as ScreenEvents | undefined;
  const [gate] = useState(transitionGate);
  useEffect(() => {
    if (inPlace) gate.open();
    const timer = setTimeout(gate.open, TRANSITION_MS);
    const end = navigation?.addListener('transitionEnd', ({ data }) => {
      if (!data?.closing) gate.open();
    });
    return () => {
      clearTimeout(timer);
      end?.();
      gate.open();
    };
  }, [gate, inPlace, navigation]);

  const handle = useRef<ReturnType<typeof enterChat>>(undefined);
  const [initialSeq] = useState(seq);
  useFocusEffect(
    useCallback(() => {
      if (!id || handle.current?.isCurrent()) return;
      handle.current = handle.current ? enterChat(id) : enterChat(id, gate.passed, initialSeq);
    }, [gate, id, initialSeq]),
  );
  useLayoutEffect(
    () => () => {
      handle.current?.release();
      handle.current = undefined;
    },
    [id],
  );
  return gate.passed;
}
