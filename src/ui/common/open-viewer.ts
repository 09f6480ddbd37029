import type { RefCallback } from 'react';
import type { View } from 'react-native';
import { router } from '@/lib/navigation';
import { sessionMap } from '@/lib/store/session/session-memory';
import { randomUUID } from '@/platform/uuid';

/** What the viewer shows, as its address has it. */
export interface ViewerParams {
  /** Names the opening, for the app to know its own. */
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

/** The view that shows a photo small. */
export class SmallPicture {
  #view: View | null = null;

  readonly hold: RefCallback<View> = (view) => {
    this.#view = view;
  };

  /** Tells where it stands in the window; null when it doesn't. */
  measure(tell: (place: WindowPlace | null) => void): void {
    if (!this.#view) return tell(null);
    return this.#view.measureInWindow((x, y, width, height) =>
      tell(width > 0 && height > 0 ? { x, y, width, height } : null),
    );
  }
}

let pressed: WindowPlace | null = null;

/** Where the picture that was pressed stands: the viewer's first page comes from there. */
export const pressedPicture = (): WindowPlace | null => pressed;

const openings = sessionMap<string, ViewerParams>();

/** What the app itself has opened. A link from elsewhere would show a stranger's picture as if the app said it. */
export const ownOpening = ({ opening = '' }: ViewerParams): ViewerParams | undefined =>
  openings.get(opening);

/** A message that the server has numbered opens among the chat's other pictures. */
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
