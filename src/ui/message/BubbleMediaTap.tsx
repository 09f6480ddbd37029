import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { SmallPicture } from '../common/open-viewer';
import { Press } from '../kit';
import { pressedByKeys, type Touch, touchProps } from './touch-events';

/** Reports touches on a picture to the bubble, which tells single taps from double taps. */
export type OnMediaTouch = (touch: Touch, open: () => void) => void;

interface BubbleMediaTapProps {
  onMediaTouch?: OnMediaTouch;
  /** What screen readers call it. */
  label: string;
  /** Receives the small picture from which the viewer opens. */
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
