/*
 * Puts together the screen of a chat: header, timeline, composer, and the sheets above them. The
 * hooks form a chain in which each needs the results of earlier ones: the scope selects messages,
 * `useTimeline` turns them into rows and settings, `useChatViewport` follows the scrolling over
 * those rows, and `useReadingByKeys` adds the jumps that buttons, sheets and menus call. This
 * component itself holds just the open tool, the tapped sender and the heights covered by an ad.
 */
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { usePrefs } from '@/lib/prefs';
import type { ChatRecord, MessageRecord } from '@/lib/records';
import { useStore } from '@/lib/store';
import { ForwardSheet } from '../forwarding/ForwardSheet';
import {
  androidBlur,
  columns,
  GlassBackdrop,
  GlassBackdropProvider,
  useCaptureProtection,
  useClockUntil,
  useIsPainted,
  useScreenFocus,
} from '../kit';
import { Wallpaper } from '../message/Wallpaper';
import { ChatDateChip } from './ChatDateChip';
import { ChatEdgeSpinners } from './ChatEdgeSpinners';
import { ChatFrame, useChromeHeights } from './ChatFrame';
import { ChatJumpControls } from './ChatJumpControls';
import { ChatSkeleton } from './ChatSkeleton';
import { ChatTimeline } from './ChatTimeline';
import { type ChatTool, ChatToolsHost } from './ChatToolsHost';
import { Composer } from './composer';
import { conversationRights } from './conversation-rights';
import { AdBar, ChatHeader, useAd } from './header';
import { useMentionSteps } from './mentions/use-mention-steps';
import {
  MessageMenu,
  QuickReactionOverlay,
  type QuickReactionOverlayHandle,
  useMessageActions,
} from './menu';
import { SenderSheet } from './people/SenderSheet';
import { type SenderScope, useSenderScope } from './people/use-sender-scope';
import { IsReadContext } from './steady-bars';
import { StillTimeline } from './StillTimeline';
import { SupportConversation } from './support/SupportConversation';
import { isShownTo } from './timeline-rows';
import { drawRow, RowsFrameContext } from './TimelineRowView';
import { HistoryFailure } from './TimelineStates';
import { useChatViewport } from './use-chat-viewport';
import { useComposerTarget } from './use-composer-target';
import { useReadingByKeys } from './use-reading-by-keys';
import { useRequestedMessage } from './use-requested-message';
import { useSpokenArrivals } from './use-spoken-arrivals';
import { useTimeline } from './use-timeline';

/** How often a support chat's remaining time is updated. */
const SUPPORT_TICK_MS = 30_000;

interface ConversationProps {
  chat: ChatRecord;
  /** The message in the address. */
  seq: number | undefined;
  blocked: ReadonlySet<string>;
  /** Only this person's messages, if the address asks for that. */
  sender: string | undefined;
}

/** A chat that the user is a member of. */
export function Conversation({ chat, seq, blocked, sender }: ConversationProps) {
  const { id } = chat;
  const { bottom: bottomInset } = useSafeAreaInsets();
  const me = useStore((state) => state.me);
  const myId = me?.id ?? '';
  const hasWallpaper = usePrefs(({ wallpaper }) => wallpaper === 'doodle');
  // For a support chat the clock makes this component render again as closing time comes nearer,
  // so the rights below are worked out anew while the chat stays open.
  const now = useClockUntil(chat.support?.closes_at, SUPPORT_TICK_MS);
  const rights = conversationRights(chat, now);
  useCaptureProtection(rights.isCaptureProtected);

  const scope = useSenderScope(chat, myId, sender);
  // An empty key means that all messages are shown. A scoped timeline has no edge spinners and no
  // spoken arrivals.
  const isScoped = scope.key !== '';
  const { chrome, measure } = useChromeHeights(id);
  // Height of the ad bar while it lies over the timeline instead of in the header.
  const [covered, setCovered] = useState(0);
  const [space, setSpace] = useState(0);
  // Setting state during render makes React repeat the render before it goes on to the children,
  // and the condition ends the loop. If `covered` goes from 60 back to 0, `space` stays 60, while
  // `top` below follows `covered`.
  if (covered > space) setSpace(covered); // never shrinks, which would move the messages
  const timeline = useTimeline({ chat, me, blocked, scope, space });
  const { rows, settings, key, access, revision, atEnd, hasNewer, hiddenEnd } = timeline;
  const { viewport, controlsRef, dateRef, slide, seeking, isTopFree } = useChatViewport(id, {
    rows,
    revision,
    scope: scope.key,
    atEnd,
    hasNewer,
    hiddenEnd,
    start: settings?.start,
    covered,
    exitScope: scope.end,
  });
  const { frame, onPresented, jumpTo, goDown, readOn } = useReadingByKeys({ viewport, rows });
  // Passes rows only when all senders are shown and the newest messages are loaded. Otherwise rows
  // added by a filter or by paging could be taken for new messages.
  useSpokenArrivals(settings && !isScoped && !hasNewer ? rows : undefined);
  const onJump = (target: number) => void jumpTo(target);

  // One target shared by the message menu, the requested message and the composer, which shows it
  // and clears it.
  const { reply, editing, onReply, onEdit, clear } = useComposerTarget(chat, myId);
  useRequestedMessage({ chatId: id, seq, timeline, isScoped, viewport, onReply });

  // Null until the overlay is mounted after the first paint, hence the optional calls below.
  const quickReactions = useRef<QuickReactionOverlayHandle>(null);
  const actions = useMessageActions({
    chat,
    rights,
    myId,
    quickReactions,
    scope,
    onReply,
    onEdit,
  });
  /** Keeps the scroll position for when all messages are shown again. */
  const limitTo = (people: SenderScope | null) => {
    // Must run before `choose`, while the viewport still belongs to the rows of the present scope.
    viewport.keepPlace();
    scope.choose(people);
  };
  // Applies the timeline's own reader, so that search, the mention list and the mention steps
  // agree with the timeline on which messages are shown.
  const isShown = (message: MessageRecord) => isShownTo(timeline.reader, message);
  const mentions = useMentionSteps({ chatId: id, viewport, jumpTo, isShown });
  // A single value for all tools, set from the header, the support bar, the composer and the jump
  // controls. Null means that none is open.
  const [tool, setTool] = useState<ChatTool | null>(null);
  // Keeps the whole message, not just a sender id, for the sheet; null closes it.
  const [tappedSender, setTappedSender] = useState<MessageRecord | null>(null);

  const isInFront = useScreenFocus();
  // A screen behind another one, or one without rows, doesn't count as being read. Both the ad and
  // the rows' context depend on this.
  const isRead = isInFront && rows.length > 0;
  const advert = useAd(chat, { isRead, isTopFree });
  // Built once, then placed either in the header or over the timeline, never in both. It reports
  // its height only in the second case; in the header it is laid out with the rest.
  const adBar = advert && (
    <AdBar {...advert} onHeight={advert.isOver ? setCovered : undefined} onGone={readOn} />
  );
  const top = chrome.top + covered;
  const backdrop = useRef<View>(null);
  // Until this is true the timeline gets no model and shows its placeholder, and the sheets and
  // edge spinners aren't mounted. This keeps the first paint light.
  const isPainted = useIsPainted();
  // With `chrome.top` 100 and `covered` 50, `top` is 150 and `startOffset` 158, but `paddingTop`
  // is 110. The padding leaves `covered` out, so an ad bar that comes or goes doesn't push the
  // messages; `space` makes room for it in the timeline.
  const place = {
    paddingTop: chrome.top + 10,
    paddingBottom: chrome.bottom + 10,
    startOffset: top + 8,
  };
  // The same element serves two places: the header while the support chat is open, and the
  // composer's `closedBar` once it is closed.
  const supportBar = chat.support && (
    <SupportConversation
      chatId={id}
      support={chat.support}
      now={now}
      bottomInset={bottomInset}
      onChange={setTool}
    />
  );
  const closeBar = () => quickReactions.current?.close();

  // The placeholder depends on what is known so far: rows with settings are drawn as a still
  // timeline, a failure without settings shows the error, and anything else shows the skeleton.
  // The composer's key contains the role and `private_to`, so a change of either mounts a new
  // composer with fresh state.
  return (
    <GlassBackdropProvider value={androidBlur ? backdrop : null}>
      <IsReadContext value={isRead}>
        <ChatFrame
          ref={frame}
          measure={measure}
          onTouch={(x, y) => quickReactions.current?.dismissOutside(x, y)}
          header={
            <ChatHeader
              chatId={id}
              supportBar={rights.supportClosed ? null : supportBar}
              adBar={advert?.isOver ? null : adBar}
              scope={scope.scope}
              onShowAll={() => {
                scope.end();
                readOn();
              }}
              onBarGone={readOn}
              onJump={(target) => void jumpTo(target, true)}
              onCleared={scope.reload}
              onTool={setTool}
            />
          }
          timeline={
            <>
              <GlassBackdrop ref={backdrop} style={styles.messages}>
                {hasWallpaper && <Wallpaper />}
                <RowsFrameContext
                  value={{
                    chatId: id,
                    myId,
                    rights,
                    quickReactions,
                    onMenu: actions.onMenu,
                    onReact: actions.onReact,
                    onReply,
                    onJumpTo: onJump,
                    onName: setTappedSender,
                  }}
                >
                  <ChatTimeline
                    model={
                      isPainted && settings ? { key, access, slide, props: settings } : undefined
                    }
                    access={access}
                    frame={{
                      drawRow,
                      ...place,
                      onSeen: viewport.onSeen,
                      onScroll: viewport.onScroll,
                      // Scrolling moves the message away from its quick reactions, so they close
                      // when a drag or momentum starts.
                      beginDrag: () => {
                        viewport.beginDrag();
                        closeBar();
                      },
                      endDrag: viewport.endDrag,
                      beginMomentum: () => {
                        viewport.beginMomentum();
                        closeBar();
                      },
                      endMomentum: viewport.endMomentum,
                    }}
                    placeholder={
                      settings && rows.length > 0 ? (
                        <StillTimeline settings={settings} {...place} />
                      ) : timeline.hasFailed && !settings ? (
                        <HistoryFailure chatId={id} />
                      ) : (
                        <ChatSkeleton />
                      )
                    }
                    onPresented={onPresented}
                  />
                </RowsFrameContext>
              </GlassBackdrop>
              <View style={styles.above}>
                <View style={[styles.column, columns.text]}>
                  {advert?.isOver && (
                    <View style={[styles.over, { top: chrome.top }]}>{adBar}</View>
                  )}
                  {isPainted && !isScoped && (
                    <ChatEdgeSpinners
                      id={id}
                      seeking={seeking}
                      top={top + 10}
                      bottom={chrome.bottom + 12}
                    />
                  )}
                  <ChatDateChip ref={dateRef} top={top + 8} />
                  {!timeline.lacksHistory && (
                    <ChatJumpControls
                      ref={controlsRef}
                      id={id}
                      top={top}
                      bottom={chrome.bottom + 12}
                      navigatingMention={mentions.isBusy}
                      onDown={() => void goDown()}
                      onMention={() => void mentions.next()}
                      onMentionMenu={() => setTool('mentionMenu')}
                    />
                  )}
                </View>
              </View>
            </>
          }
          composer={
            <Composer
              key={`${chat.role}:${chat.private_to ?? 'staff'}`}
              chatId={id}
              canSend={rights.canSend}
              {...rights.composer}
              onPromo={rights.canPromote ? () => setTool('promo') : undefined}
              reply={reply}
              editing={editing}
              onClear={clear}
              bottomInset={bottomInset}
              closedBar={rights.supportClosed ? supportBar : undefined}
            />
          }
        >
          {isPainted && (
            <>
              <QuickReactionOverlay ref={quickReactions} {...actions.quick} />
              <MessageMenu {...actions.menu} />
              <ForwardSheet {...actions.forward} />
              <SenderSheet
                chatId={id}
                message={tappedSender}
                onClose={() => setTappedSender(null)}
                onScope={limitTo}
              />
              <ChatToolsHost
                chatId={id}
                open={tool}
                onOpen={setTool}
                scope={scope.scope}
                onScope={limitTo}
                isShown={isShown}
                onJump={onJump}
                mentions={mentions}
              />
            </>
          )}
        </ChatFrame>
      </IsReadContext>
    </GlassBackdropProvider>
  );
}

/**
 * `above` and `column` cover the whole timeline, so both need `box-none`: they take no touches
 * themselves and leave scrolling and presses to the messages below, while the buttons inside them
 * still work.
 */
const styles = StyleSheet.create({
  messages: { flex: 1 },
  above: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' },
  column: { flex: 1, pointerEvents: 'box-none' },
  over: { position: 'absolute', left: 0, right: 0 },
});
