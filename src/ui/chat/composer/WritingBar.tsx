import { type ReactElement, useEffect, useRef, useState } from 'react';
import { StyleSheet, type TextInput, View } from 'react-native';
import { useAssistant } from '@/lib/assistant';
import { useStore } from '@/lib/store';
import { watchKeyboard } from '@/platform/keyboard';
import { ScheduleSheet } from '@/ui/ScheduleSheet';
import { Glass } from '../../kit';
import { AssistantChip } from './AssistantChip';
import { attachments } from './attachments';
import { AttachSheet } from './AttachSheet';
import type { ComposerProps } from './Composer';
import { InputRow } from './InputRow';
import { useMediaSending } from './media-sending';
import { MentionBar } from './MentionBar';
import { mentionQuery, withMention } from './mentions';
import { EmojiPreview, PrivateBanner, TargetStrip } from './notes';
import { isBlankText, sideButton } from './rules';
import { SideButton } from './SideButton';
import { useComposer } from './use-composer';
import { useSchedule } from './use-schedule';
import { useSubmit } from './use-submit';

interface WritingBarProps extends ComposerProps {
  /** Stands in place of the bar while the user may not write; what was begun goes on afterwards. */
  notice: ReactElement | null;
}

/** The composer of somebody who may write. */
export function WritingBar({ notice, ...props }: WritingBarProps) {
  const { chatId, isChannel, plain, restricted } = props;
  const myId = useStore(({ me }) => me?.id ?? '');
  const assistant = useAssistant(plain || restricted || notice ? null : chatId, 'ask');
  const isKeyboardUp = useKeyboardUp();
  const [sheet, setSheet] = useState<'attach' | 'schedule' | null>(null);
  if (notice && sheet) setSheet(null);

  const composer = useComposer(props);
  const { reply, editing, draftText, privateContext, targetKey } = composer;
  const media = useMediaSending(composer, props);
  const { scheduling, schedule } = useSchedule(composer);
  const field = useRef<TextInput>(null);
  const submit = useSubmit(composer, props, {
    field,
    hasAssistant: !!assistant,
    isBusy: scheduling || media.inProgress,
  });
  useEffect(() => {
    if (targetKey !== null) field.current?.focus();
  }, [targetKey]);

  if (notice) return notice;

  const target = editing ?? reply;
  const isBlank = isBlankText(draftText);
  const query = plain || isChannel || privateContext ? null : mentionQuery(draftText);
  const button = sideButton(isBlank, !!editing, props);
  const offered = attachments(composer, media, { schedule: () => setSheet('schedule') });
  const openSchedule = () => {
    field.current?.blur(); // the sheet needs the keyboard's room
    setSheet('schedule');
  };

  return (
    <View style={[styles.place, { paddingBottom: 8 + (isKeyboardUp ? 0 : props.bottomInset) }]}>
      <Glass radius={24} clip style={styles.surface}>
        {composer.isPrivate && (
          <PrivateBanner
            privateTo={props.privateTo}
            onClose={
              editing || composer.replyPrivate ? undefined : () => composer.setPrivateOn(false)
            }
          />
        )}
        <EmojiPreview writing={composer.writing} />
        {target && <TargetStrip message={target} isEdit={!!editing} onClose={composer.endTarget} />}
        {assistant && props.canSend && !editing && !privateContext && (
          <AssistantChip
            name={assistant.name}
            isOn={composer.askOn}
            onPress={() => composer.setAskOn(!composer.askOn)}
          />
        )}
        {query !== null && (
          <MentionBar
            chatId={chatId}
            query={query}
            meId={myId}
            onPick={(username) => composer.setDraftText(withMention(draftText, username))}
          />
        )}
        {media.view}
        <InputRow
          {...props}
          composer={composer}
          field={field}
          disabled={media.inProgress}
          onSubmit={submit}
          onAttach={
            offered.gallery.length + offered.actions.length > 0
              ? () => setSheet('attach')
              : undefined
          }
        />
      </Glass>
      {button && (
        <SideButton
          kind={button}
          disabled={media.inProgress || (isBlank && !!editing)}
          onPress={button === 'camera' ? media.takePhoto : submit}
          onLongPress={button === 'send' && !privateContext ? openSchedule : undefined}
        />
      )}
      <AttachSheet open={sheet === 'attach'} onClose={() => setSheet(null)} {...offered} />
      <ScheduleSheet
        open={sheet === 'schedule' && !privateContext}
        locked={scheduling}
        onClose={() => setSheet(null)}
        onPick={(time) => void schedule(time).then(() => setSheet(null))}
      />
    </View>
  );
}

function useKeyboardUp(): boolean {
  const [isUp, setIsUp] = useState(false);
  useEffect(() => watchKeyboard(setIsUp), []);
  return isUp;
}

const styles = StyleSheet.create({
  place: { flexDirection: 'row', alignItems: 'flex-end', gap: 6, paddingHorizontal: 8 },
  surface: { flex: 1, minWidth: 0 },
});
