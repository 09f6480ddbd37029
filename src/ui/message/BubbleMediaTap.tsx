import type { ReactNode } from 'react';
import { View } from 'react-native';
import { t } from '@/i18n';
import { router } from '@/lib/navigation';
import { Press } from '../kit';
import { pressedByKeys, type Touch, touchProps } from './touch-events';

/** Pictures tell the bubble of their touches: it knows whether a tap opens them or is the first of two. */
export type OnMediaTouch = (touch: Touch, open: () => void) => void;

interface BubbleMediaTapProps {
  onMediaTouch?: OnMediaTouch;
  open: () => void;
  disabled?: boolean;
  children: ReactNode;
}

export function BubbleMediaTap({ onMediaTouch, open, disabled, children }: BubbleMediaTapProps) {
  const label = t('chat.touch.openMedia');
  if (!onMediaTouch || disabled) {
    return (
      <Press
        haptic={false}
        dim={false}
        disabled={disabled}
        onPress={open}
        accessibilityLabel={label}
      >
        {children}
      </Press>
    );
  }
  return (
    <View
      accessible
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityActions={[{ name: 'activate' }]}
      onAccessibilityAction={open}
      {...touchProps({ start: (touch) => onMediaTouch(touch, open) })}
      {...pressedByKeys(open)}
    >
      {children}
    </View>
  );
}

interface Shown {
  uri: string;
  chatId: string;
  seq?: number | null;
  video?: boolean;
}

/** A message that the server has numbered opens among the chat's other pictures. */
export function openViewer({ uri, chatId, seq, video }: Shown): void {
  const params = {
    uri,
    ...(seq != null && { chat: chatId, seq: String(seq) }),
    ...(video && { video: '1' }),
  };
  router.push({ pathname: '/viewer', params } as never);
}
