/*
 * Puts the whole composer together: notes, mention list, input row or voice recorder, side button,
 * panel and sheets. `useComposer` holds the draft, and the hooks for media, voice, scheduling and
 * submitting work on that same object. From the draft text and the chat's rights, the render works
 * out which parts show and what the side button does. The hooks run before the early return for
 * the notice, so the draft and a recording outlast it.
 */
import { type ReactElement, useRef, useState } from 'react';
import { StyleSheet, type TextInput, View } from 'react-native';
import { useAssistant } from '@/lib/assistant';
import { useStore } from '@/lib/store';
import { ScheduleSheet } from '../../common/ScheduleSheet';
import { Glass } from '../../kit';
import { AssistantChip } from './AssistantChip';
import { attachments } from './attachments';
import { AttachSheet } from './AttachSheet';
import type { ComposerProps } from './Composer';
import { InputRow } from './InputRow';
import { MentionBar } from './MentionBar';
import { mentionQuery, withMention } from './mentions';
import { Notes } from './notes';
import { PanelPlace } from './panel/PanelPlace';
import { usePanel } from './panel/use-panel';
import { isBlankText, sideButton } from './rules';
import { useMediaSending } from './sending/use-media-sending';
import { SideButton } from './SideButton';
import { useComposer } from './use-composer';
import { useRefusedTexts, useReturnedEdits, useUnsentTexts } from './use-draft';
import { useFieldFocus } from './use-field-focus';
import { useKeyboardUp } from './use-keyboard-up';
import { useSchedule } from './use-schedule';
import { useSubmit } from './use-submit';
import { useVoice } from './voice/use-voice';
import { VoiceRecorder } from './voice/VoiceRecorder';

interface WritingBarProps extends ComposerProps {
  /** Replaces the bar while the user may not write. The draft is kept meanwhile. */
  notice: ReactElement | null;
}

/** The composer of somebody who may write. */
export function WritingBar({ notice, ...props }: WritingBarProps) {
  const { chatId, isChannel, plain, restricted } = props;
  const myId = useStore(({ me }) => me?.id ?? '');
  const canSignal = useStore(({ chats }) => !!chats[chatId]?.can_signal);
  const hasCourse = useStore(({ chats }) => !!chats[chatId]?.course);
  // A hook can't be skipped, so it gets null in place of the chat where no assistant is wanted.
  const assistant = useAssistant(plain || restricted || notice ? null : chatId, 'ask');
  const isKeyboardUp = useKeyboardUp();
  // One state for both sheets, so at most one is open. The attach sheet's schedule entry must run
  // after that sheet has closed, or `onClose` would reset the state and close the schedule sheet
  // too.
  const [sheet, setSheet] = useState<'attach' | 'schedule' | null>(null);
  // Set while rendering, so that the sheet doesn't reappear once the notice is gone. The check for
  // `sheet` keeps this from rendering forever.
  if (notice && sheet) setSheet(null);

  const composer = useComposer(props);
  useRefusedTexts(chatId, !notice);
  useReturnedEdits(chatId, !notice);
  useUnsentTexts(chatId, !notice);
  const { editing, draftText, privateContext } = composer;
  const media = useMediaSending(composer, props);
  // The notes and the input row both change privacy through this function, not through the
  // composer directly, so media is stopped either way.
  const setPrivateOn = (next: boolean) => {
    if (!next) media.stop(); // a video of the private text is discarded with it
    composer.setPrivateOn(next);
  };
  const { scheduling, schedule } = useSchedule(composer);
  const field = useRef<TextInput>(null);
  const voice = useVoice(composer, { canWrite: !notice, richMedia: props.richMedia });
  const { recording } = voice;
  // The field counts as away while media is in progress or a recording runs; the recorder then
  // takes the place of the input row.
  useFieldFocus(field, {
    targetKey: composer.targetKey,
    isAway: media.inProgress || recording !== null,
  });
  // Also decides below whether the panel's place is rendered, so the panel and its hook agree.
  const hasPanel = !recording && !editing;
  const panel = usePanel(field, hasPanel);
  // With the panel open, submitting gets no field and so can't move the focus to it.
  const submit = useSubmit(composer, props, {
    field: panel.panelOpen ? null : field,
    hasAssistant: !!assistant,
    isBusy: scheduling || media.isRunning,
  });

  // A running recording stays, even if the user loses the right to send it.
  if (notice && !recording) return notice;

  // Taken from the text in the field, which may be an edit. A blank edit disables the side button,
  // while a blank new message doesn't.
  const isBlank = isBlankText(draftText);
  // Null hides the mention list. An empty query doesn't, which is why the check below compares
  // with null.
  const query = plain || isChannel || privateContext ? null : mentionQuery(draftText);
  const button = sideButton(isBlank, !!editing, props);
  const offered = attachments(
    composer,
    media,
    { ...props, canSignal, hasCourse },
    { record: voice.begin, schedule: () => setSheet('schedule') },
  );
  // Runs on a long press of Send, outside private messages only. The sheet itself also stays shut
  // in a private context.
  const openSchedule = () => {
    field.current?.blur(); // makes room for the sheet
    setSheet('schedule');
  };

  // Has a key for each kind that the side button can show. Sending and saving share one function.
  const presses = { send: submit, save: submit, voice: voice.begin, camera: media.takePhoto };

  // The bottom inset counts only while the keyboard is down: with an inset of 34, the padding is
  // 42, and 8 with the keyboard up.
  return (
    <View style={{ paddingBottom: 8 + (isKeyboardUp ? 0 : props.bottomInset) }}>
      <View style={styles.row}>
        <Glass radius={24} clip style={styles.surface}>
          <Notes
            composer={composer}
            recording={recording}
            privateTo={props.privateTo}
            onPrivacyEnd={() => setPrivateOn(false)}
          />
          {recording ? (
            <VoiceRecorder onDone={voice.send} onCancel={voice.cancel} />
          ) : (
            <>
              {!editing && !privateContext && (
                <AssistantChip assistant={assistant} composer={composer} />
              )}
              {query !== null && (
                <MentionBar
                  chatId={chatId}
                  query={query}
                  meId={myId}
                  onPick={(username) => {
                    // The new draft text gives a new `query` on the next render, and that decides
                    // whether the list stays.
                    composer.setDraftText(withMention(draftText, username));
                    field.current?.focus(); // a row chosen by keyboard had the focus
                  }}
                />
              )}
              {media.view}
              <InputRow
                {...props}
                composer={composer}
                panel={panel}
                field={field}
                disabled={media.inProgress}
                onSubmit={submit}
                setPrivateOn={setPrivateOn}
                onAttach={() => setSheet('attach')}
              />
            </>
          )}
        </Glass>
        {button && !recording && (
          <SideButton
            kind={button}
            disabled={media.inProgress || (isBlank && !!editing)}
            onPress={presses[button]}
            onLongPress={button === 'send' && !privateContext ? openSchedule : undefined}
          />
        )}
      </View>
      {hasPanel && <PanelPlace {...props} composer={composer} panel={panel} />}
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

/**
 * Aligned to the end, so that the side button stays at the bottom while the field grows.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'flex-end', gap: 6, paddingHorizontal: 8 },
  surface: { flex: 1, minWidth: 0 },
});
