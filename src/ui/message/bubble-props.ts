import type { RefObject } from 'react';
import type { MessageRecord } from '@/lib/records';

/** A place in the window, in points. */
export interface WindowRect {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** Measures where something is now; null if it has left the screen. */
export type Locate = (found: (rect: WindowRect | null) => void) => void;

/** What the bar of quick reactions offers to the bubbles. */
export interface QuickReactionsHandle {
  /** Opens the bar for a message at this place. It closes when the message moves. */
  show: (message: MessageRecord, rect: WindowRect, locate: Locate) => void;
  /** Adds the preferred reaction and gives its key; nothing when the chat allows none. */
  react: (message: MessageRecord) => string | null | undefined;
  /** A short burst of that reaction. */
  burst: (key: string, rect: WindowRect) => void;
}

/** Callbacks should be stable: a bubble renders again when any prop changes. */
export interface BubbleProps {
  chatId: string;
  m: MessageRecord;
  /** Draw it as the user's own. */
  mine: boolean;
  /** The first bubble of a run of one sender. */
  showName: boolean;
  /** The last bubble of a run: it has the picture and the small corner. */
  showAvatar?: boolean;
  /** A chat whose bubbles name their senders. */
  isGroup: boolean;
  /** The chat's content isn't stored on the device. */
  protectedContent?: boolean;
  /** Files open only in the browser. */
  lockedContent?: boolean;
  /** '' when nobody is signed in. */
  myId: string;
  mentionsMe?: boolean;
  /** Highlights the message after a jump to it. */
  jumpFlash?: boolean;
  /** A copy without any touch, drawn to be measured or shown above a menu. */
  measurement?: boolean;
  canReact?: boolean;
  /** A ref, so that the bubble doesn't render again when the bar is mounted. */
  quickReactions?: RefObject<QuickReactionsHandle | null>;
  /** Opens the message's menu; `y` is where in the window it was pressed. */
  onLongPress?: (message: MessageRecord, y: number) => void;
  /** Absent where the user can't write. */
  onReply?: (message: MessageRecord) => void;
  /** Null takes the user's reaction away. */
  onReact: (message: MessageRecord, key: string | null) => void;
  onRetry: (message: MessageRecord) => void;
  onJumpTo: (seq: number) => void;
  /** Absent where senders have no page to open. */
  onName?: (message: MessageRecord) => void;
}
