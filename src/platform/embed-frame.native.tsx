/*
 * Shows the page's HTML in a web view and hands each message it posts to `onMessage` as unchanged
 * text. `page.mayLoad` is asked whether an address may load. Through `ref` the caller gets only
 * `pause`, which works by running a script inside the page.
 */
import { useImperativeHandle, useRef } from 'react';
import { StyleSheet } from 'react-native';
import { WebView } from 'react-native-webview';
import type { EmbedFrameProps } from './embed-frame';

export type { EmbedControl, EmbedFrameProps, EmbedPage } from './embed-frame';
export { applicationId as appId } from 'expo-application';

/**
 * The `?.` makes this do nothing while the page has not defined the function. The final `true`
 * gives the injected script a plain result, as the web view expects.
 */
const PAUSE = 'window.pauseLesson?.(); true;';
const ignore = () => undefined;

/** Shows the page in a web view that can't navigate away. */
export function EmbedFrame({ ref, page, onMessage, onError }: EmbedFrameProps) {
  const view = useRef<WebView>(null);
  useImperativeHandle(ref, () => ({
    pause: () => view.current?.injectJavaScript(PAUSE),
  }));
  return (
    <WebView
      ref={view}
      source={{ html: page.html, baseUrl: page.base }}
      originWhitelist={['*']} // other origins would open in the system's browser without a check
      onShouldStartLoadWithRequest={({ url }) => page.mayLoad(url)}
      onOpenWindow={ignore}
      onMessage={({ nativeEvent }) => onMessage(nativeEvent.data)}
      onError={onError}
      allowsInlineMediaPlayback
      allowsFullscreenVideo={false}
      allowFileAccess={false}
      mixedContentMode="never"
      scrollEnabled={false}
      style={styles.frame}
    />
  );
}

const styles = StyleSheet.create({ frame: { flex: 1, backgroundColor: '#000' } });
