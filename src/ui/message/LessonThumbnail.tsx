import { Image } from 'expo-image';
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { requestUrl } from '@/lib/api';
import { mediaHeaders } from '@/lib/media';
import { Icon } from '../kit';
import { useTheme } from '../kit/look/theme';

export interface LessonThumbnailProps {
  /** The poster's address. */
  uri?: string | null;
  style?: StyleProp<ViewStyle>;
  /** The user has seen the lesson to its end. */
  completed?: boolean;
  /** The picture is never cached. */
  protectedContent?: boolean;
  /** Drawn above everything. */
  children?: ReactNode;
}

/** A lesson's poster, with a sign that it can be played or is done. */
export function LessonThumbnail({
  uri,
  style,
  completed = false,
  protectedContent = false,
  children,
}: LessonThumbnailProps) {
  const theme = useTheme();
  return (
    <View style={[styles.frame, { backgroundColor: theme.surface2 }, style]}>
      {!!uri && (
        <Image
          source={{ uri: requestUrl(uri), headers: mediaHeaders(uri) }}
          contentFit="cover"
          transition={120}
          cachePolicy={protectedContent ? 'none' : 'memory'}
          accessible={false}
          accessibilityLabel=""
          style={StyleSheet.absoluteFill}
        />
      )}
      <View style={styles.badge}>
        <Icon name={completed ? 'check' : 'play'} size={15} color="#fff" />
      </View>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { borderRadius: 10, overflow: 'hidden', alignItems: 'center', justifyContent: 'center' },
  badge: {
    width: 27,
    height: 27,
    borderRadius: 8,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0,0,0,0.6)',
  },
});
