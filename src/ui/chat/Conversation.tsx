import { useEffect, useRef, useState } from 'react';
import { type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import { KeyboardAvoidingView } from 'react-native-keyboard-controller';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { usePrefs } from '@/lib/prefs';
import { hasPrivateVisibility } from '@/lib/private-messages';
import type { ChatRecord, MessageRecord } from '@/lib/records';
import { useStore } from '@/lib/store';
import { allowCapture, preventCapture } from '@/platform/screen-capture';
import { useTheme } from '@/ui/theme';
import { androidBlur, GlassBackdrop, GlassBackdropProvider } from '../kit';
import type { QuickReactionsHandle } from '../message/bubble-props';
import { Wallpaper } from '../message/Wallpaper';
import { chatRights } from './chat-rights';
import { ChatDateChip } from './ChatDateChip';
import { ChatEdgeSpinners } from './ChatEdgeSpinners';
import { ChatJumpControls } from './ChatJumpControls';
import { ChatSkeleton } from './ChatSkeleton';
import { ChatTimeline } from './ChatTimeline';
import { Composer } from './composer';
import { ChatHeader } from './header';
import { MentionSheet } from './MentionSheet';
import { SenderSheet } from './SenderSheet';
import { drawRow, RowsFrameContext } from './TimelineRowView';
import { HistoryFailure } from './TimelineStates';
import { useArrivals } from './use-arrivals';
import { useChatViewport } from './use-chat-viewport';
import { useClockUntil } from './use-clock-until';
import { useMentionSteps } from './use-mention-steps';
import { useSenderScope } from './use-sender-scope';
import { useTimeline } from './use-timeline';

interface ConversationProps {
  chat: ChatRecord;
  /** The message that the address names. */
  seq: number | undefined;
  blocked: ReadonlySet<string>;
  route: { sender?: string; senderName?: string };
}

/** The message that the composer answers or edits; one of them at most. */
interface Target {
  reply: MessageRecord | null;
  editing: MessageRecord | null;
}
const NO_TARGET: Target = { reply: null, editing: null };

export function Conversation({ chat, seq, blocked, route }: ConversationProps) {
  const { id } = chat;
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const me = useStore((state) => state.me);
  const myId = me?.id ?? '';
  const hasWallpaper = usePrefs(({ wallpaper }) => wallpaper === 'doodle');
  const rights = chatRights(chat, useClockUntil(chat.support?.closes_at));
  useCaptureProtection(id, rights.isCaptureProtected);

  const scope = useSenderScope(chat, myId, route);
  const timeline = useTimeline({ chat, me, blocked, scope });
  const { rows, settings, key, access, revision, atEnd } = timeline;
  const view = useChatViewport(id, {
    rows,
    revision,
    scope: scope.key,
    atEnd,
    exitScope: scope.end,
  });
  const { viewport, slide, seeking } = view;

  const [target, setTarget] = useState(NO_TARGET);
  const reply = (message: MessageRecord) => setTarget({ reply: message, editing: null });
  const visible = (message: MessageRecord | null) =>
    message && hasPrivateVisibility(chat, message, myId) ? message : null;
  useArrivals({ chatId: id, seq, timeline, isScoped: scope.key !== '', viewport, onReply: reply });

  const mentions = useMentionSteps(id, viewport);
  const [isMentionMenuOpen, setMentionMenuOpen] = useState(false);
  const [tappedSender, setTappedSender] = useState<MessageRecord | null>(null);
  const quickReactions = useRef<QuickReactionsHandle>(null);

  const chrome = useChromeHeights(id);
  const [isCovered, setCovered] = useState(rows.length > 0);
  const [present] = useState(() => (list: Parameters<typeof viewport.present>[0]) => {
    setCovered(false);
    return viewport.present(list);
  });

  const backdrop = useRef<View>(null);
  const header = (
    <ChatHeader
      chatId={id}
      supportClosed={rights.supportClosed}
      scope={scope.scope}
      onShowAll={scope.end}
      onJump={(target) => void viewport.runJump(target)}
      onCleared={scope.reload}
    />
  );
  const composer = (
    <Composer
      key={`${chat.role}:${chat.private_to ?? 'staff'}`}
      chatId={id}
      canSend={rights.canSend}
      {...rights.composer}
      reply={visible(target.reply)}
      editing={visible(target.editing)}
      onClear={() => setTarget(NO_TARGET)}
      bottomInset={insets.bottom}
    />
  );

  return (
    <GlassBackdropProvider value={androidBlur ? backdrop : null}>
      <View style={[styles.screen, { backgroundColor: theme.bg }]}>
        {!androidBlur && <View style={styles.header}>{header}</View>}
        <KeyboardAvoidingView behavior="padding" style={styles.body}>
          <View style={styles.timeline}>
            <GlassBackdrop ref={backdrop} style={styles.timeline}>
              {hasWallpaper && <Wallpaper />}
              <RowsFrameContext
                value={{
                  chatId: id,
                  myId,
                  rights,
                  quickReactions,
                  onMenu: () => {},
                  onReply: reply,
                  onReact: () => {},
                  onJumpTo: (target) => void viewport.runJump(target),
                  onName: setTappedSender,
                }}
              >
                <ChatTimeline
                  model={settings && { key, access, slide, props: settings }}
                  access={access}
                  frame={{
                    drawRow,
                    paddingTop: chrome.top + 10,
                    paddingBottom: chrome.bottom + 10,
                    startOffset: chrome.top + 8,
                    onSeen: viewport.onSeen,
                    onScroll: viewport.onScroll,
                    beginDrag: viewport.beginDrag,
                    endDrag: viewport.endDrag,
                    beginMomentum: viewport.beginMomentum,
                    endMomentum: viewport.endMomentum,
                  }}
                  placeholder={
                    timeline.hasFailed && !settings ? (
                      <HistoryFailure chatId={id} />
                    ) : (
                      <ChatSkeleton />
                    )
                  }
                  onPresented={present}
                />
              </RowsFrameContext>
            </GlassBackdrop>
            {!scope.key && (
              <ChatEdgeSpinners
                id={id}
                seeking={seeking}
                top={chrome.top + 10}
                bottom={chrome.bottom + 12}
              />
            )}
            <ChatDateChip ref={view.dateRef} top={chrome.top + 8} />
            <ChatJumpControls
              ref={view.controlsRef}
              id={id}
              bottom={chrome.bottom + 12}
              startingAboveEnd={timeline.isAboveEnd}
              navigatingMention={mentions.isBusy}
              onDown={() => void viewport.down()}
              onMention={() => void mentions.next()}
              onMentionMenu={() => setMentionMenuOpen(true)}
            />
          </View>
          <View style={androidBlur && styles.below} onLayout={chrome.measure('bottom')}>
            {composer}
          </View>
        </KeyboardAvoidingView>
        {androidBlur && (
          <View style={styles.above} onLayout={chrome.measure('top')}>
            {header}
          </View>
        )}
        <MentionSheet
          chatId={id}
          open={isMentionMenuOpen}
          onClose={() => setMentionMenuOpen(false)}
          onPrevious={() => void mentions.previous()}
        />
        <SenderSheet
          chatId={id}
          message={tappedSender}
          onClose={() => setTappedSender(null)}
          onScope={scope.choose}
        />
        {isCovered && (
          <View style={[StyleSheet.absoluteFill, styles.cover, { backgroundColor: theme.surface }]}>
            {hasWallpaper && <Wallpaper />}
            <View style={[styles.timeline, { marginTop: insets.top + 56 }]}>
              <ChatSkeleton />
            </View>
          </View>
        )}
      </View>
    </GlassBackdropProvider>
  );
}

/** Members take no pictures of a chat that doesn't want it, nor of the screens that were opened from it. */
function useCaptureProtection(id: string, isProtected: boolean): void {
  useEffect(() => {
    if (!isProtected) return undefined;
    const key = `chat-${id}`;
    preventCapture(key);
    return () => allowCapture(key);
  }, [id, isProtected]);
}

/** How much of the timeline the floating bars cover: nothing where they stand beside it. */
function useChromeHeights(id: string) {
  const insets = useSafeAreaInsets();
  const [heights, setHeights] = useState(() => {
    const pinned = useStore.getState().pins[id]?.length ? 56 : 0;
    return { top: insets.top + 44 + 12 + pinned, bottom: insets.bottom + 68 };
  });
  const measure = (side: 'top' | 'bottom') => (event: LayoutChangeEvent) => {
    const height = Math.round(event.nativeEvent.layout.height);
    setHeights((now) => (now[side] === height ? now : { ...now, [side]: height }));
  };
  return androidBlur ? { ...heights, measure } : { top: 0, bottom: 0, measure: () => undefined };
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  header: { paddingBottom: 6 },
  body: { flex: 1 },
  timeline: { flex: 1 },
  above: { position: 'absolute', top: 0, left: 0, right: 0 },
  below: { position: 'absolute', bottom: 0, left: 0, right: 0 },
  cover: { pointerEvents: 'none' },
});
