import { useEffect, useRef, useState } from 'react';

/** The service tells that somebody speaks, but not that they have stopped. */
const SPEAKING_MS = 1_500;

/** Who is speaking now. `heard` is to be called whenever somebody is. */
export function useSpeaking(): [speaking: ReadonlySet<string>, heard: (id: string) => void] {
  const [speaking, setSpeaking] = useState<ReadonlySet<string>>(new Set());
  const timers = useRef(new Map<string, ReturnType<typeof setTimeout>>());
  useEffect(() => {
    const running = timers.current;
    return () => running.forEach(clearTimeout);
  }, []);

  const heard = (id: string) => {
    const quiet = () => setSpeaking((now) => new Set([...now].filter((one) => one !== id)));
    clearTimeout(timers.current.get(id));
    timers.current.set(id, setTimeout(quiet, SPEAKING_MS));
    setSpeaking((now) => (now.has(id) ? now : new Set([...now, id])));
  };
  return [speaking, heard];
}
