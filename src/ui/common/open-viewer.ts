import type { RefCallback } from 'react';
import type { View } from 'react-native';
import { router } from '@/lib/navigation';
import { sessionMap } from '@/lib/store/session/session-memory';
import { randomUUID } from '@/platform/uuid';

export interface ViewerParams {
  /** Identifies an opening by the app itself. */
  opening?: string;
  uri?: string;
  chat?: string;
  seq?: string;
  video?: string;
  protected?: string;
  fileId?: string;
  privateThread?: string;
}

interface Shown extends Pick<ViewerParams, 'fileId' | 'privateThread'> {
  uri: string;
  chatId: string;
  seq?: number | null;
  video?: boolean;
  isProtected?: boolean;
}

export interface WindowPlace {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** The small picture on the current screen that opens the viewer. */
export class SmallPicture {
  #view: View | null = null;

  readonly hold: RefCallback<View> = (view) => {
    this.#view = view;
  };

  /** Passes its place in the window, or null if it isn't visible. */
  measure(tell: (place: WindowPlace | null) => void): void {
    if (!this.#view) return tell(null);
    return this.#view.measureInWindow((x, y, width, height) =>
      tell(width > 0 && height > 0 ? { x, y, width, height } : null),
    );
  }
}

let pressed: WindowPlace | null = null;

/** Where the pressed picture is in the window: the viewer's opening animation starts there. */
export const pressedPicture = (): WindowPlace | null => pressed;

const openings = sessionMap<string, ViewerParams>();

/**
 * The parameters of an opening by the app itself. Otherwise, a link from outside could show any
 * picture as if it came from the app.
 */
export const ownOpening = ({ opening = '' }: ViewerParams): ViewerParams | undefined =>
  openings.get(opening);

/** A message with a `seq` opens among the chat's other pictures. */
export function openViewer(shown: Shown, picture?: SmallPicture): void {
  const { uri, chatId, seq, video, isProtected, fileId, privateThread } = shown;
  const opening = randomUUID();
  const params: ViewerParams = {
    opening,
    uri,
    ...(seq != null && { chat: chatId, seq: String(seq) }),
    ...(video && { video: '1' }),
    ...(isProtected && { protected: '1' }),
    ...(fileId && { fileId }),
    ...(privateThread && { privateThread }),
  };
  openings.set(opening, params);
  const open = (from: WindowPlace | null) => {
    pressed = from;
    router.push({ pathname: '/viewer', params: { ...params } });
  };
  if (picture) picture.measure(open);
  else open(null);
}
