/*
 * Decides which gestures a message allows and carries them out. Touches on the bubble, its
 * controls and its media are noted with the message's id and fed to a tap recognizer, which
 * reports single or double taps. The hook keeps one handler per mounted bubble and gives it the
 * newest props after each commit, so its callbacks stay the same while the message changes. Screen
 * reader actions are built from the same rules and call the same methods.
 */
import { type RefCallback, useEffect, useLayoutEffect, useState } from 'react';
import type { View, ViewProps } from 'react-native';
import { t } from '@/i18n';
import { isPrivateMessage } from '@/lib/private-messages';
import { isReactableMessage } from '@/lib/reaction-rules';
import { haptic } from '@/platform/haptics';
import type { BubbleProps, Locate, WindowRect } from './bubble-props';
import { locate } from './locate';
import { tapRecognizer } from './tap-recognizer';
import { readTouch, type Touch, touchProps } from './touch-events';
import { CONTROL, isLike, NEUTRAL, NO_TOUCH, noteTouch, type TouchedPart } from './touch-record';

/**
 * Used both by the recognizer and by the check for a like, so the two share one time window.
 */
const TAP_MS = 200;
const SLOP = 10;

/** The touch actions that a message offers. */
export function touchRules(props: BubbleProps) {
  const { m, measurement, quickReactions, onReply, onLongPress } = props;
  const isLive = !measurement;
  const isDeleted = m.kind === 'deleted';
  const isProtected = !!props.protectedContent || isPrivateMessage(m);
  const isPicture = m.kind === 'image' || m.kind === 'video';
  const canReact = !!props.canReact && isReactableMessage(m);
  const hasQuickReactions = isLive && canReact && !!quickReactions;
  // Protected media needs a sequence number to open; without one, a tap has nothing to do.
  const opensMedia = isPicture && (!isProtected || m.seq != null);
  // `canReact` doesn't depend on `measurement`, so a copy gets the same value as the live bubble;
  // the other four are false for it.
  return {
    canReact,
    hasQuickReactions,
    /** Whether single and double taps have different actions. */
    hearsTaps: hasQuickReactions || (isLive && !!quickReactions && opensMedia),
    canSwipe: isLive && !!onReply && m.seq != null && !isDeleted,
    canHold: isLive && !!onLongPress && !isDeleted,
  };
}

/** What a screen reader offers to do with a message. */
export interface MessageAction {
  name: string;
  label: string;
  run: () => void;
}

/**
 * Handles the touches of one bubble. Its row may show another message before the finger is lifted,
 * so every action checks the message's id.
 */
class BubbleTouch {
  /**
   * What was touched last and on which message, replaced at each start of a touch.
   */
  #record = NO_TOUCH;
  #box: View | null = null;
  #taps = tapRecognizer<{ id: string; part: TouchedPart }>({
    window: TAP_MS,
    slop: SLOP,
    // May run after the row has changed, hence the check of the id. A tap on a control does
    // nothing here, as the control handles its own press.
    single: ({ id, part }) => {
      if (id !== this.#id) return;
      if (part.kind === 'media') part.open();
      if (part.kind === 'neutral') this.showQuickReactions();
    },
    // Two taps alone aren't enough: the record must also count as a like for the message shown
    // now.
    double: () => {
      if (isLike(this.#record, this.#id, TAP_MS)) this.like();
    },
  });

  constructor(private shown: BubbleProps) {}

  get #id(): string {
    return this.shown.m.id;
  }

  show(props: BubbleProps): void {
    this.shown = props;
  }

  readonly setBox: RefCallback<View> = (box) => {
    this.#box = box;
  };

  #note(part: TouchedPart, { time, x, y, touches }: Touch): void {
    this.#taps.begin(time, x, y, touches);
    this.#record = noteTouch(this.#record, this.#id, part, time);
  }

  /** For the view that holds the whole bubble. */
  readonly column: ViewProps = touchProps({
    start: (touch) => this.#note(NEUTRAL, touch),
    move: ({ x, y, touches }) => this.#taps.move(x, y, touches),
    // Passes the id and part noted at the start of the touch, not the current ones, so that
    // `single` can tell if the message has changed.
    end: ({ time }) => this.#taps.end(time, { id: this.#record.id, part: this.#record.current }),
    cancel: () => this.#taps.cancel(),
  });

  /** For elements inside the bubble that can be pressed themselves. */
  readonly control: ViewProps = touchProps({ start: (touch) => this.#note(CONTROL, touch) });

  readonly onLinkPressIn = (event?: unknown): void => this.#note(CONTROL, readTouch(event));

  /** A picture is opened by one tap and liked by two. */
  readonly onMediaTouch = (touch: Touch, open: () => void): void =>
    this.#note({ kind: 'media', open }, touch);

  /** Forgets the taps so far: they became a swipe or a hold, or the row shows another message. */
  readonly lose = (): void => this.#taps.lose();

  /**
   * The answer comes through a callback, so the id is taken beforehand; if the row shows another
   * message by then, the place is reported as null.
   */
  readonly #locate: Locate = (found) => {
    const id = this.#id;
    locate(this.#box, (rect) => found(this.#id === id ? rect : null));
  };

  /**
   * Drops the request if the bubble has no place any more.
   */
  #measure(found: (rect: WindowRect) => void): void {
    this.#locate((rect) => rect && found(rect));
  }

  /**
   * Asks the rules again, since the props may have changed since the action was offered.
   */
  readonly showQuickReactions = (): void => {
    if (!touchRules(this.shown).hasQuickReactions) return;
    this.#measure((rect) =>
      this.shown.quickReactions?.current?.show(this.shown.m, rect, this.#locate),
    );
  };

  /**
   * The reaction is made first, and its key decides the rest: without a key there is neither a
   * vibration nor a burst.
   */
  readonly like = (): void => {
    const bar = this.shown.quickReactions?.current;
    const key = touchRules(this.shown).hasQuickReactions && bar?.react(this.shown.m);
    if (!bar || !key) return;
    haptic('light');
    this.#measure((rect) => bar.burst(key, rect));
  };

  readonly reply = (id: string): void => {
    const { m, onReply } = this.shown;
    if (!onReply || m.id !== id || m.seq == null || m.kind === 'deleted') return;
    haptic('light');
    onReply(m);
  };

  /**
   * The taps are forgotten before any check, so lifting the finger after a hold isn't taken for a
   * tap even if no menu opens.
   */
  readonly openMenu = (id: string, y: number): void => {
    this.lose();
    const { m, onLongPress } = this.shown;
    if (!onLongPress || m.id !== id || m.kind === 'deleted') return;
    haptic('medium');
    onLongPress(m, y);
  };

  /**
   * For screen readers, which give no point of touch: the bubble's top edge serves as `y`.
   */
  readonly openMenuHere = (): void => this.#measure(({ y }) => this.openMenu(this.#id, y));

  readonly retry = (): void => this.shown.onRetry(this.shown.m);
}

export type { BubbleTouch };

export function useBubbleTouch(props: BubbleProps): BubbleTouch {
  const [touch] = useState(() => new BubbleTouch(props));
  // Has no dependency list on purpose: it runs after every commit, before the browser or device
  // can deliver a touch to outdated props.
  useLayoutEffect(() => touch.show(props));
  const { id } = props.m;
  // The cleanup does the work: it runs when the id changes and on unmounting, so half a double tap
  // isn't carried over to the next message.
  useEffect(() => touch.lose, [id, touch]);
  return touch;
}

/** The available actions, in the order in which they are offered. */
export function messageActions(props: BubbleProps, touch: BubbleTouch): MessageAction[] {
  const { m } = props;
  const { hasQuickReactions, canHold, canSwipe } = touchRules(props);
  // Actions that aren't available stand as false in the list and are filtered out at the end,
  // which keeps the order fixed.
  const offered: (MessageAction | false)[] = [
    hasQuickReactions && {
      name: 'quickReactions',
      label: t('chat.touch.quickReactions'),
      run: touch.showQuickReactions,
    },
    hasQuickReactions && { name: 'like', label: t('chat.touch.like'), run: touch.like },
    canHold && {
      name: 'messageActions',
      label: t('chat.touch.messageActions'),
      run: touch.openMenuHere,
    },
    canSwipe && { name: 'reply', label: t('chat.touch.reply'), run: () => touch.reply(m.id) },
    m.status === 'failed' && {
      name: 'retry',
      label: t('Bubble.couldntSendTapToRetryBubble'),
      run: touch.retry,
    },
  ];
  return offered.filter((action) => action !== false);
}
