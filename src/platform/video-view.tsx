import { createElement, useEffect, useState } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { StyleSheet } from 'react-native';

export interface VideoViewProps {
  uri: string;
  /** Protected videos are fetched with the session's. */
  headers?: Record<string, string>;
  style?: StyleProp<ViewStyle>;
}

/** The browser's player can't send headers: what needs them is fetched first and never leaves the memory. */
function useFetched(uri: string, headers?: Record<string, string>): string | undefined {
  const [fetched, setFetched] = useState<{ uri: string; copy: string }>();
  useEffect(() => {
    if (!headers) return undefined;
    const request = new AbortController();
    let copy: string | undefined;
    const load = async () => {
      const answer = await fetch(uri, { headers, signal: request.signal });
      if (!answer.ok) return;
      copy = URL.createObjectURL(await answer.blob());
      setFetched({ uri, copy });
    };
    load().catch(() => undefined);
    return () => {
      request.abort();
      if (copy) URL.revokeObjectURL(copy);
    };
  }, [uri, headers]);
  if (!headers) return uri;
  return fetched?.uri === uri ? fetched.copy : undefined;
}

export function VideoView({ uri, headers, style }: VideoViewProps) {
  return createElement('video', {
    src: useFetched(uri, headers),
    controls: true,
    autoPlay: true,
    playsInline: true,
    style: { objectFit: 'contain', ...StyleSheet.flatten(style) },
  });
}
