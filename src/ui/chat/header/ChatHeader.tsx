/*
 * Lays out the top area of a chat and decides which buttons and bars its record allows. ChatHeader
 * picks the record from the store and draws nothing without one; HeaderOf then combines it with
 * the preferences, the scope given by the caller and the state of the menu. Taps go out to the
 * router, the chat actions or the caller's callbacks. Visit checks guard the steps that a second
 * tap could repeat.
 */
import { type ReactNode, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n';
import { commaList, people } from '@/i18n/format';
import { router } from '@/lib/navigation';
import { usePrefs } from '@/lib/prefs';
import { isProtectedChat } from '@/lib/private-messages';
import type { ChatRecord } from '@/lib/records';
import { isTeam } from '@/lib/rights';
import { screenOf } from '@/lib/screens';
import { useStore } from '@/lib/store';
import { ChatPicture, listedTitle } from '../../chat-row';
import {
  Glass,
  goBack,
  IconButton,
  type IconButtonProps,
  type MenuItem,
  MovingTitle,
  PopMenu,
  usePageTitle,
  Press,
  useOncePerVisit,
  useVisit,
  type Visit,
} from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { askToClear, askToLeave, confirmVoiceRoom } from '../actions';
import { selectChatWithoutReadProgress } from '../chat-record';
import type { ChatTool } from '../ChatToolsHost';
import { HiddenPeopleBar, PinnedBar, ScopeBar, VoiceRoomBar } from './bars';
import { ChatSubtitle } from './ChatSubtitle';
import { chatMenu } from './menu';

export interface ChatHeaderProps {
  chatId: string;
  /** For an open support chat. */
  supportBar?: ReactNode;
  /**
   * Drawn as the last bar, below the pinned message.
   */
  adBar?: ReactNode;
  /** The people to whom the timeline is limited, with the names they were chosen by. */
  scope: { ids: readonly string[]; names: readonly string[] } | null;
  /** Ends the scope. */
  onShowAll: () => void;
  /** Called after a press in a bar has closed it. */
  onBarGone: () => void;
  /** Shows a message of the timeline. */
  onJump: (seq: number) => void;
  /** After the history has been cleared for the user. */
  onCleared?: () => void;
  onTool: (tool: ChatTool) => void;
}

/** The top of a chat: back button, title, menu, and the bars below them. */
export function ChatHeader({ chatId, ...rest }: ChatHeaderProps) {
  // The selector is made once per mount, so the store sees the same function at each render. It
  // stays bound to the first chatId: showing another chat needs a new mount, for example through a
  // key.
  const [select] = useState(() => selectChatWithoutReadProgress(chatId));
  const chat = useStore(select);
  return chat ? <HeaderOf chat={chat} {...rest} /> : null;
}

/**
 * Kept apart from ChatHeader so that its hooks run only with a record at hand, and need no checks
 * for a missing chat.
 */
function HeaderOf({ chat, ...props }: Omit<ChatHeaderProps, 'chatId'> & { chat: ChatRecord }) {
  const { id, room } = chat;
  const { scope } = props;
  const { top } = useSafeAreaInsets();
  const hidden = usePrefs((prefs) => prefs.hiddenSenders[id]?.length ?? 0);
  const [menu, setMenu] = useState<MenuItem[] | null>(null);
  const visit = useVisit();
  // The check taken when the info screen was last opened, or null before that. It is a ref because
  // changing it must not cause a render.
  const infoVisit = useRef<Visit>(null);
  const begin = useOncePerVisit<'leave' | 'room'>();

  const isSaved = chat.kind === 'saved';
  const isProtected = isProtectedChat(chat, id);

  // Asks the kept check first: while it still holds, the tap is dropped. Otherwise a new check is
  // taken and stored before the push, so that a tap right behind this one already finds it. The
  // router gets the same check along with the push.
  const openInfo = () => {
    const isHere = infoVisit.current?.() ? null : visit(); // ignores a second tap
    if (!isHere) return;
    infoVisit.current = isHere;
    router.run((bound) => bound.push(screenOf('chat/info', id)), isHere);
  };
  // The microphone button passes true and the live bar false. Both use the key 'room', so they
  // share one guard.
  const talk = (isStart: boolean) =>
    begin('room', (isHere) => confirmVoiceRoom(chat, isStart, isHere));

  // The rows are built at the press and kept in state. They hold the values of that moment, so a
  // change to the scope or the hidden people doesn't alter a menu that is already open.
  const openMenu = () => {
    const state = { isProtected, isScoped: scope !== null, hidden };
    const rows = chatMenu(chat, state, {
      tool: props.onTool,
      info: openInfo,
      clear: () => void askToClear(chat, props.onCleared),
      files: () => router.push(screenOf('chat/files', id)),
      leave: () => begin('leave', (isHere) => askToLeave(chat, isHere)),
    });
    setMenu(rows);
  };

  // A room that exists but isn't live shows neither the microphone button nor the room bar. A
  // scope takes the place of the hidden-people bar and also hides the pinned one. Its names are
  // matched to the ids by index, with '' for a gap: three ids with one name still give three
  // entries, so ScopeBar counts the people correctly.
  return (
    <View style={[styles.area, { paddingTop: top + 6 }]}>
      <View style={styles.row}>
        <Glass>
          <Tool icon="arrowBack" label={t('common.back')} onPress={goBack} />
        </Glass>
        <TitleBlock chat={chat} onPress={isSaved ? undefined : openInfo} />
        <Glass style={styles.tools}>
          {isTeam(chat) && !room && !isSaved && !isProtected && (
            <Tool icon="mic" label={t('dialog.startVoice')} onPress={() => talk(true)} />
          )}
          {chat.course && !isProtected && (
            <Tool
              icon="grad"
              label={t('academy.manage.courseId')}
              onPress={() => router.push(screenOf('course', id))}
            />
          )}
          <Tool icon="more" label={t('common.moreOptions')} onPress={openMenu} />
        </Glass>
      </View>
      {props.supportBar}
      {room?.live && !isProtected && <VoiceRoomBar onPress={() => talk(false)} />}
      {scope && (
        <ScopeBar
          names={scope.ids.map((_, i) => scope.names[i] ?? '')}
          onShowAll={props.onShowAll}
        />
      )}
      {!scope && hidden > 0 && (
        <HiddenPeopleBar chatId={id} count={hidden} onGone={props.onBarGone} />
      )}
      <PinnedBar
        chatId={id}
        onJump={props.onJump}
        isHidden={scope !== null}
        onGone={props.onBarGone}
      />
      {props.adBar}
      <PopMenu isInColumn open={menu !== null} onClose={() => setMenu(null)} items={menu ?? []} />
    </View>
  );
}

/**
 * With onPress, the inner Press carries the spoken label and the heading isn't an accessible
 * element itself. Without it, as for saved notes, the heading takes the label. Set both together,
 * or the title is read twice or not at all.
 */
function TitleBlock({ chat, onPress }: { chat: ChatRecord; onPress?: () => void }) {
  const { id, kind, support } = chat;
  const isSaved = kind === 'saved';
  const title = listedTitle(chat);
  const subtitle = subtitleOf(chat);
  usePageTitle(title);
  // Uses the plain subtitle, so the label doesn't change while somebody is typing.
  const label = commaList([title, subtitle]);
  const content = (
    <>
      <ChatPicture chat={chat} size={36} />
      <View style={styles.texts}>
        <MovingTitle title={title} w="bold" size={15.5} />
        <ChatSubtitle chatId={id} showTyping={!support && !isSaved} subtitle={subtitle} />
      </View>
    </>
  );
  return (
    <Glass clip style={styles.block}>
      <View
        role="heading"
        aria-level={1}
        accessible={!onPress}
        accessibilityLabel={onPress ? undefined : label}
      >
        {onPress ? (
          <Press
            haptic={false}
            dim={false}
            onPress={onPress}
            accessibilityLabel={label}
            style={styles.title}
          >
            {content}
          </Press>
        ) : (
          <View style={styles.title}>{content}</View>
        )}
      </View>
    </Glass>
  );
}

/**
 * The order decides: a support chat names its parent group even if it has a brand, and saved notes
 * have a fixed line. Other chats show brand and members together, or whichever of the two there
 * is.
 */
function subtitleOf({ kind, support, brand, member_count, format }: ChatRecord): string {
  if (support) return t('private.supportGroup', { group: support.parent.title });
  if (kind === 'saved') return t('chat.yourPrivateNotesAndFilesId');
  const members = people(member_count, format);
  // Isolated: the name's direction may differ from the interface's, and must not turn the line.
  const owner = brand && `\u2068${brand.name}\u2069`;
  return owner && members ? t('brand.chatSubtitle', { brand: owner, members }) : owner || members;
}

/**
 * The colour comes after the spread, so the theme's ink wins over anything in the props.
 */
function Tool(props: Omit<IconButtonProps, 'color'>) {
  const { ink } = useTheme();
  return <IconButton {...props} color={ink} />;
}

/**
 * The title block takes the width that the buttons leave. Its minWidth of 0 lets it shrink below
 * its content, so a long title doesn't push the tools off the row.
 */
const styles = StyleSheet.create({
  area: { gap: 6 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 6, paddingHorizontal: 8 },
  tools: { flexDirection: 'row' },
  block: { flex: 1, minWidth: 0 },
  title: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingStart: 4,
    paddingEnd: 12,
  },
  texts: { flex: 1, minWidth: 0 },
});
