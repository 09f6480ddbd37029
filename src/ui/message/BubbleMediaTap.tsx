import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { SmallPicture } from '../common/open-viewer';
import { Press } from '../kit';
import { pressedByKeys, type Touch, touchProps } from './touch-events';

/** Pictures tell the bubble of their touches: it knows whether a tap opens them or is the first of two. */
export type OnMediaTouch = (touch: Touch, open: () => void) => void;

interface BubbleMediaTapProps {
  onMediaTouch?: OnMediaTouch;
  /** What screen readers call it. */
  label: string;
  /** Given the view from which the viewer comes. */
  open: (picture: SmallPicture) => void;
  disabled?: boolean;
  children: ReactNode;
}

export function BubbleMediaTap(props: BubbleMediaTapProps) {
  const { onMediaTouch, label, disabled, children } = props;
  const [picture] = useState(() => new SmallPicture());
  const open = () => props.open(picture);
  if (!onMediaTouch || disabled) {
    return (
      <Press
        ref={picture.hold}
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
      ref={picture.hold}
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
