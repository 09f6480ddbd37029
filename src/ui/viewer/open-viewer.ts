import type { RefObject } from 'react';
import type { View } from 'react-native';
import { router } from '@/lib/navigation';
import type { ViewerParams } from './pages';

interface Shown extends Pick<ViewerParams, 'fileId' | 'privateThread'> {
  uri: string;
  chatId: string;
  seq?: number | null;
  video?: boolean;
  isProtected?: boolean;
}

export interface PressedPicture {
  x: number;
  y: number;
  width: number;
  height: number;
}

let pressed: PressedPicture | null = null;

/** Where the picture that was pressed stands in the window: the viewer's first page comes from there. */
export const pressedPicture = (): PressedPicture | null => pressed;

/** A message that the server has numbered opens among the chat's other pictures. */
export function openViewer(shown: Shown, picture?: RefObject<View | null>): void {
  const { uri, chatId, seq, video, isProtected, fileId, privateThread } = shown;
  const params: ViewerParams = {
    uri,
    ...(seq != null && { chat: chatId, seq: String(seq) }),
    ...(video && { video: '1' }),
    ...(isProtected && { protected: '1' }),
    ...(fileId && { fileId }),
    ...(privateThread && { privateThread }),
  };
  const open = () => router.push({ pathname: '/viewer', params } as never);
  pressed = null;
  if (!picture?.current) return open();
  picture.current.measureInWindow((x, y, width, height) => {
    pressed = width > 0 && height > 0 ? { x, y, width, height } : null;
    open();
  });
}
