import { memo, type ReactElement, useRef } from 'react';
import type { View } from 'react-native';
import type { MessageRecord } from '@/lib/records';
import { isDesktop } from '@/platform/desktop';
import { Bubble, type BubbleProps } from '../../message/Bubble';
import type { Locate, WindowRect } from '../../message/bubble-props';
import { locate } from '../../message/locate';

/** A copy of the pressed message, and its position in the window, right over the original. */
export interface BubblePreview {
  rect: WindowRect;
  /** Measures where the message is now. */
  locate: Locate;
  content: ReactElement;
}

export type OpenMenu = (message: MessageRecord, y: number, preview?: BubblePreview) => void;

export interface MenuMessageRowProps extends Omit<BubbleProps, 'onLongPress'> {
  /** `y` is where in the window the message was pressed. */
  onMenu: OpenMenu;
}

/** A `Bubble` that opens its message's menu, for use in lists. */
export const MenuMessageRow = memo(function MenuMessageRow({
  onMenu,
  ...bubble
}: MenuMessageRowProps) {
  const place = useRef<View>(null);
  const { kind } = bubble.m;
  if (isDesktop || bubble.measurement || kind === 'system' || kind === 'deleted') {
    return <Bubble {...bubble} onLongPress={onMenu} />;
  }

  const find: Locate = (found) => locate(place.current, found);
  const open = (m: MessageRecord, y: number) =>
    find((rect) => {
      if (!rect) return onMenu(m, y);
      const copy = { ...bubble, m, measurement: true, jumpFlash: false };
      const content = <Bubble {...copy} onReply={undefined} onName={undefined} />;
      onMenu(m, y, { rect, locate: find, content });
    });
  return <Bubble ref={place} {...bubble} onLongPress={open} />;
});
