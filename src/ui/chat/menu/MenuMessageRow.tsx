import { memo, type ReactElement, useRef } from 'react';
import type { View } from 'react-native';
import type { MessageRecord } from '@/lib/records';
import { isDesktop } from '@/platform/desktop';
import { Bubble, type BubbleProps } from '../../message/Bubble';

/** A copy of the pressed message, and where in the window it has to stand to cover the message itself. */
export interface BubblePreview {
  x: number;
  top: number;
  width: number;
  height: number;
  content: ReactElement;
}

export type OpenMenu = (message: MessageRecord, y: number, preview?: BubblePreview) => void;

export interface MenuMessageRowProps extends Omit<BubbleProps, 'onLongPress'> {
  /** `y` is where in the window the message was pressed. */
  onMenu: OpenMenu;
}

/** A message of the timeline that opens its menu: what a list draws for a message instead of a bare `Bubble`. */
export const MenuMessageRow = memo(function MenuMessageRow({
  onMenu,
  ...bubble
}: MenuMessageRowProps) {
  const place = useRef<View>(null);
  const { kind } = bubble.m;
  if (isDesktop || bubble.measurement || kind === 'system' || kind === 'deleted') {
    return <Bubble {...bubble} onLongPress={onMenu} />;
  }

  const open = (m: MessageRecord, y: number) => {
    if (!place.current) {
      onMenu(m, y);
      return;
    }
    place.current.measureInWindow((x, top, width, height) => {
      if (!(width > 0 && height > 0)) {
        onMenu(m, y);
        return;
      }
      const copy = { ...bubble, m, measurement: true, jumpFlash: false };
      const content = <Bubble {...copy} onReply={undefined} onName={undefined} />;
      onMenu(m, y, { x, top, width, height, content });
    });
  };
  return <Bubble ref={place} {...bubble} onLongPress={open} />;
});
