import { NavigationContext, useFocusEffect } from 'expo-router/react-navigation';
import { useCallback, useContext, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { enterChat } from '@/lib/store';

/** The page has no event for the end of a transition, and one that is broken off sends none either. */
const TRANSITION_MS = 450;

interface TransitionGate {
  /** Settles when the screen has moved in: the network waits for it. */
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
 * Keeps the chat open in the store while its screen lives, and opens it again when another chat took its place
 * meanwhile. `inPlace`: the screen around it is there already.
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
