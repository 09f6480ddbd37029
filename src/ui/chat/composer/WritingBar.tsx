import { type ReactElement, useEffect, useRef, useState } from 'react';
import { Platform, StyleSheet, type TextInput, View } from 'react-native';
import { isRTL, t } from '@/i18n';
import { useAssistant } from '@/lib/assistant';
import { errText } from '@/lib/error-texts';
import { editMessage, sendText, sendTyping, useStore } from '@/lib/store';
import { watchKeyboard } from '@/platform/keyboard';
import { lastSendAt } from '@/ui/chat/composer/last-send';
import { ScheduleSheet, whenLabel } from '@/ui/ScheduleSheet';
import { useTheme } from '@/ui/theme';
import { Glass, Icon, type IconName, Press, toast, Txt, underWhite } from '../../kit';
import { type AttachItem, AttachSheet } from './AttachSheet';
import type { ComposerProps } from './Composer';
import { leavesFocus } from './leaves-focus';
import { MentionBar } from './MentionBar';
import { mentionQuery, withMention } from './mentions';
import { EmojiPreview, PrivateBanner, TargetStrip } from './notes';
import {
  isBlankText,
  isPrivateTarget,
  secondsLeft,
  type SideButton,
  sideButton,
  textRefusal,
} from './rules';
import { choosePhotos, sendPhotos } from './send-photos';
import { TextField, useFieldHeight } from './TextField';
import { useSchedule } from './use-schedule';
import { encode, useWriting } from './use-writing';

const TYPING_EVERY_MS = 3_000;

interface WritingBarProps extends ComposerProps {
  /** Stands in place of the bar while the user may not write; what was begun goes on afterwards. */
  notice: ReactElement | null;
}

/** The composer of somebody who may write. */
export function WritingBar({ notice, ...props }: WritingBarProps) {
  const { chatId, isChannel, textOff, mediaOff, plain, restricted, slow, onClear } = props;
  const theme = useTheme();
  const myId = useStore(({ me }) => me?.id ?? '');
  const assistant = useAssistant(plain || restricted || notice ? null : chatId, 'ask');
  const isKeyboardUp = useKeyboardUp();
  const { isRunning: isScheduling, schedule } = useSchedule(chatId);
  const [isPrivateOn, setIsPrivateOn] = useState(false);
  const [asksBot, setAsksBot] = useState(false);
  const [sheet, setSheet] = useState<'attach' | 'schedule' | null>(null);
  if (notice && sheet) setSheet(null);
  const tool = [styles.tool, { height: useFieldHeight() }];
  const { target, writing, ...edit } = useWriting(chatId, props, isPrivateOn);

  const { text } = writing;
  const isBlank = isBlankText(text);
  const isEditing = target?.kind === 'edit';
  const reply = isEditing ? null : (target?.message ?? null);
  const isPrivate = isPrivateOn || isPrivateTarget(target);
  const isOpenTalk = !isPrivate && !restricted;
  const query = plain || isChannel || !isOpenTalk ? null : mentionQuery(text);

  const field = useRef<TextInput>(null);
  /** A second press, or a key that repeats, may come before the field has been emptied. */
  const isHandedOver = useRef(false);
  const lastTypingAt = useRef(0);
  const targetKey = target && `${target.kind} ${target.message.id}`;
  useEffect(() => {
    isHandedOver.current = false;
  }, [text, targetKey]);
  useEffect(() => {
    if (targetKey !== null) field.current?.focus();
  }, [targetKey]);

  const write = (next: string) => {
    edit.setText(next);
    const now = Date.now();
    if (isPrivate || now - lastTypingAt.current <= TYPING_EVERY_MS) return;
    lastTypingAt.current = now;
    sendTyping(chatId);
  };

  const mayGo = (): boolean => {
    const left = secondsLeft(slow, lastSendAt.get(chatId), Date.now());
    if (left > 0) toast(t('chat.slowModeIsOnTryAgainInId', { left }), 'err');
    return left === 0;
  };

  /** After every new message: the next one is an ordinary one again. */
  const finish = () => {
    lastSendAt.set(chatId, Date.now());
    setIsPrivateOn(false);
    setAsksBot(false);
    edit.clear();
    onClear();
  };

  const endTarget = () => {
    edit.forgetFailed();
    onClear();
  };

  const saveEdit = () => {
    if (!target) return;
    const { message } = target;
    const { text: said, ents } = encode(writing);
    edit.clear();
    endTarget();
    editMessage(chatId, message, said, ents).catch((error) => {
      toast(errText(error), 'err');
      edit.bringBack({ message, writing });
    });
  };

  const submit = () => {
    const { text: said, ents } = encode(writing);
    if (isHandedOver.current || isScheduling || !said) return;
    if (!isEditing) {
      const refusal = textRefusal(said, props);
      if (refusal !== null) toast(refusal, 'err');
      if (refusal !== null || !mayGo()) return;
    }
    isHandedOver.current = true;
    if (Platform.OS === 'web') field.current?.focus(); // the button has taken it
    if (isEditing) {
      saveEdit();
      return;
    }
    sendText(chatId, said, { replyTo: reply, isPrivate, askBot: !!assistant && asksBot, ents });
    finish();
  };

  const photos = async (from: 'gallery' | 'camera') => {
    const chosen = await choosePhotos(from, isPrivate);
    if (chosen.length === 0 || !mayGo()) return;
    sendPhotos(chatId, chosen, { caption: encode(writing).text, reply, isPrivate });
    finish();
  };

  const pickTime = async (sendAt: number) => {
    const { text: said } = encode(writing);
    if (!isOpenTalk || isScheduling || isHandedOver.current || !said) return;
    const isDone = await schedule(said, sendAt, reply);
    setSheet(null);
    if (!isDone) return;
    isHandedOver.current = true;
    edit.clear();
    onClear();
    toast(t('chat.scheduledToSendId', { arg1: whenLabel(sendAt) }));
  };

  /** What was written in private goes with the privacy. */
  const endPrivacy = () => {
    edit.clear();
    setIsPrivateOn(false);
  };
  const togglePrivacy = () => {
    if (isPrivateOn) endPrivacy();
    else setIsPrivateOn(true);
    setAsksBot(false);
    setSheet(null);
  };
  const closeTarget = () => {
    if (isEditing || isPrivateTarget(target)) edit.clear();
    endTarget();
  };

  const openSchedule = () => {
    field.current?.blur(); // the sheet needs the keyboard's room
    setSheet('schedule');
  };

  if (notice) return notice;

  const attachments = [
    !mediaOff && {
      id: 'photo',
      icon: 'image',
      title: t('chat.photoFromGalleryId'),
      run: () => void photos('gallery'),
    },
    !mediaOff && {
      id: 'camera',
      icon: 'camera',
      title: t('chat.takeAPhotoId'),
      run: () => void photos('camera'),
    },
    isOpenTalk &&
      !isBlank && {
        id: 'schedule',
        icon: 'calendar',
        title: t('chat.scheduleThisMessageId'),
        run: () => setSheet('schedule'),
      },
  ].filter((item): item is AttachItem => item !== false);

  return (
    <View style={[styles.place, { paddingBottom: 8 + (isKeyboardUp ? 0 : props.bottomInset) }]}>
      <Glass radius={24} clip style={styles.surface}>
        {isPrivate && (
          <PrivateBanner
            privateTo={props.privateTo}
            onClose={isPrivateTarget(target) ? undefined : endPrivacy}
          />
        )}
        <EmojiPreview writing={writing} />
        {target && <TargetStrip target={target} onClose={closeTarget} />}
        {assistant && props.canSend && !isEditing && isOpenTalk && (
          <AssistantChip
            name={assistant.name}
            isOn={asksBot}
            onPress={() => setAsksBot(!asksBot)}
          />
        )}
        {query !== null && (
          <MentionBar
            chatId={chatId}
            query={query}
            meId={myId}
            onPick={(username) => edit.setText(withMention(text, username))}
          />
        )}
        <View style={styles.row}>
          <TextField
            ref={field}
            value={text}
            onChangeText={write}
            editable={!textOff}
            placeholder={placeholderOf(props)}
            onSubmit={submit}
          />
          {props.privateToggle && !isEditing && !isPrivateTarget(target) && (
            <Press
              accessibilityLabel={t('private.sendPrivately')}
              accessibilityState={{ selected: isPrivate }}
              onPress={togglePrivacy}
              style={tool}
              {...leavesFocus}
            >
              <Icon name="lock" color={isPrivate ? theme.accent : theme.ink2} />
            </Press>
          )}
          {!isEditing && attachments.length > 0 && (
            <Press
              accessibilityLabel={t('chatErgonomics.sendMedia')}
              onPress={() => setSheet('attach')}
              style={tool}
            >
              <Icon name="attach" color={theme.ink2} />
            </Press>
          )}
        </View>
      </Glass>
      <RoundButton
        kind={sideButton(isBlank, isEditing, props)}
        disabled={isBlank && isEditing}
        onPress={isBlank ? () => void photos('camera') : submit}
        onLongPress={!isBlank && !isEditing && isOpenTalk ? openSchedule : undefined}
      />
      <AttachSheet open={sheet === 'attach'} onClose={() => setSheet(null)} items={attachments} />
      <ScheduleSheet
        open={sheet === 'schedule' && isOpenTalk}
        locked={isScheduling}
        onClose={() => setSheet(null)}
        onPick={(time) => void pickTime(time)}
      />
    </View>
  );
}

function useKeyboardUp(): boolean {
  const [isUp, setIsUp] = useState(false);
  useEffect(() => watchKeyboard(setIsUp), []);
  return isUp;
}

function placeholderOf({ plain, textOff }: ComposerProps): string {
  if (plain) return t('chat.writeANoteId');
  return t(textOff ? 'chat.onlyAdminsCanWriteMessagesYouCanId' : 'chat.writeAMessageId');
}

function AssistantChip({
  name,
  isOn,
  onPress,
}: {
  name: string;
  isOn: boolean;
  onPress: () => void;
}) {
  const theme = useTheme();
  return (
    <Press
      accessibilityState={{ selected: isOn }}
      onPress={onPress}
      hitSlop={4}
      {...leavesFocus}
      style={[
        styles.chip,
        { backgroundColor: isOn ? underWhite(theme, theme.accent) : theme.accentSoft },
      ]}
    >
      <Txt size={13.5} w="bold" numberOfLines={1} color={isOn ? theme.accentInk : theme.accent}>
        {isOn ? t('chat.yourQuestionWillBeSentToId', { name }) : t('chat.askId', { name })}
      </Txt>
    </Press>
  );
}

const SIDES: Record<SideButton, { icon: IconName; label: () => string }> = {
  send: { icon: 'send', label: () => t('privateRequests.sendMessage') },
  save: { icon: 'check', label: () => t('chatErgonomics.done') },
  camera: { icon: 'camera', label: () => t('chat.takeAPhotoId') },
};

function RoundButton({
  kind,
  ...rest
}: {
  kind: SideButton | null;
  disabled: boolean;
  onPress: () => void;
  onLongPress?: () => void;
}) {
  const theme = useTheme();
  const height = useFieldHeight();
  if (!kind) return null;
  const { icon, label } = SIDES[kind];
  return (
    <Press
      {...rest}
      accessibilityLabel={label()}
      style={[styles.round, { backgroundColor: theme.send, marginVertical: (height - 48) / 2 }]}
    >
      <View style={kind === 'send' && isRTL && styles.mirrored}>
        <Icon name={icon} color="#fff" />
      </View>
    </Press>
  );
}

const styles = StyleSheet.create({
  place: { flexDirection: 'row', alignItems: 'flex-end', gap: 6, paddingHorizontal: 8 },
  surface: { flex: 1, minWidth: 0 },
  row: { flexDirection: 'row', alignItems: 'flex-end', paddingStart: 12, paddingEnd: 2 },
  tool: { width: 44, alignItems: 'center', justifyContent: 'center' },
  chip: {
    alignSelf: 'flex-start',
    maxWidth: '100%',
    minHeight: 36,
    justifyContent: 'center',
    borderRadius: 18,
    marginTop: 8,
    marginHorizontal: 10,
    paddingHorizontal: 14,
  },
  round: {
    width: 48,
    height: 48,
    borderRadius: 24,
    alignItems: 'center',
    justifyContent: 'center',
  },
  mirrored: { transform: [{ scaleX: -1 }] },
});
