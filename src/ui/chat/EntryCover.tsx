/*
 * Fills its parent with the theme's surface colour, an optional wallpaper and a placeholder for
 * the messages, and lets touches through to what lies beneath.
 */
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTheme } from '@/ui/theme';
import { Wallpaper } from '../message/Wallpaper';
import { ChatSkeleton } from './ChatSkeleton';

const HEADER_HEIGHT = 56;

/** Hides a chat that comes with its messages until they have found their place. */
export function EntryCover({ hasWallpaper }: { hasWallpaper: boolean }) {
  const { surface } = useTheme();
  // The placeholder starts below the inset and the header together: an inset of 47 gives a top
  // margin of 103.
  const { top } = useSafeAreaInsets();
  return (
    <View style={[styles.cover, { backgroundColor: surface }]}>
      {hasWallpaper && <Wallpaper />}
      <View style={[styles.messages, { marginTop: top + HEADER_HEIGHT }]}>
        <ChatSkeleton />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  cover: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  messages: { flex: 1 },
});
