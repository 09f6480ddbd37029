/*
 * Lets the user see, change or end the mute of one chat or many. The sheet takes the chats from
 * the store, copies the current settings into a local draft, and shows one of three views: no
 * chats, the current status, or the choices. The controls edit the draft alone; saving turns it
 * into a patch, which `useApplyMute` sends to the chats, and success closes the sheet. Saving and
 * unmuting lock the sheet until they end.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useShallow } from 'zustand/react/shallow';
import { t } from '@/i18n';
import { closeMuteOptions, type MuteTargetRecord } from '@/lib/mute-target';
import type { ChatRecord } from '@/lib/records';
import { useStore } from '@/lib/store';
import { dateNow } from '@/platform/time';
import { listedTitle } from '../chat-row';
import { Announced, Button, ButtonPair, RowChoice, Sheet, Txt } from '../kit';
import { useTheme } from '../kit/look/theme';
import { DurationChoice } from './DurationChoice';
import { KeptKinds } from './KeptKinds';
import {
  choicePatch,
  type MuteChoice,
  type MuteMode,
  muteStatus,
  peopleAvailable,
  presentChoice,
} from './mute-choice';
import { PeopleChoice } from './PeopleChoice';
import { useApplyMute } from './use-apply-mute';
import { useMembers } from './use-members';

/** The sheet's chats, without those that the user has left. */
const useChats = ({ ids }: MuteTargetRecord): readonly ChatRecord[] =>
  useStore(
    useShallow(({ chats }) => ids.map((id) => chats[id]).filter((chat) => !!chat?.role)),
  ) as ChatRecord[];

/** Chooses which notifications the user gets from one or many chats, and when they are muted. */
export function MuteSheet({ open, target }: { open: boolean; target: MuteTargetRecord }) {
  const theme = useTheme();
  const chats = useChats(target);
  // Undefined for a bulk target, even one with a single chat, and also when the user has left the
  // chat.
  const single = target.bulk ? undefined : chats[0];
  const { isSaving, error, forgetError, apply } = useApplyMute(target, chats);

  // The settings are read once, at mounting, so a later change in the store doesn't overwrite the
  // user's edits. The host gives each opening a new key and thus a new draft.
  const [choice, setChoice] = useState(() => presentChoice(single, dateNow()));
  const [isEditing, setIsEditing] = useState(false);
  const [isDateWrong, setIsDateWrong] = useState(false);
  // The people choice falls back to a full mute if the chat no longer offers it. Saving must use
  // this value and not `choice.mode`, or it would send a mode that the sheet doesn't show.
  const mode: MuteMode = choice.mode === 'people' && !peopleAvailable(single) ? 'all' : choice.mode;

  const muted = chats.filter((chat) => chat.muted);
  // Many chats have a status only if all are muted: with 2 of 3 muted it is null and the choices
  // show at once. The length check keeps an empty list, where 0 equals 0, from counting as all
  // muted.
  const status = single
    ? muteStatus(single)
    : chats.length > 0 && muted.length === chats.length
      ? t('settings.allMutedNotifications')
      : null;
  const view = chats.length === 0 ? 'nothing' : status && !isEditing ? 'status' : 'choices';

  const choosesPeople = view === 'choices' && mode === 'people';
  // A hook can't be called conditionally, so the condition is in the argument. While a non-empty
  // selection waits for its members, saving is disabled; an empty one can be saved without them.
  const members = useMembers(choosesPeople && single ? single.id : null);

  // An edit withdraws the date message, which comes back only with the next failed save.
  const change = (part: Partial<MuteChoice>) => {
    setChoice({ ...choice, ...part });
    setIsDateWrong(false);
  };
  const choose = (next: MuteMode) => {
    forgetError();
    // Entering the custom mode from another one sets an endless mute, unless the single chat is
    // already muted, whose duration is kept. An unmuted chat thus goes from the default hour to
    // forever; choosing custom again leaves the duration alone.
    const startsCustom = next === 'custom' && mode !== 'custom' && !single?.muted;
    setChoice({ ...choice, mode: next, ...(startsCustom && { duration: 'forever' }) });
  };
  const save = () => {
    // The time is read at saving, not at opening: one hour chosen at 10:00 and saved at 10:05 ends
    // at 11:05. The patch is null when a typed date is unreadable, past or too far ahead.
    const patch = choicePatch({ ...choice, mode }, dateNow());
    if (patch) void apply(patch);
    else setIsDateWrong(true);
  };
  // A limit to chosen people is lifted first, as it is also what the status shows first. Otherwise
  // the patch goes just to the muted chats, and chats that the user has left aren't reported as
  // failures.
  const unmute = () =>
    void (single?.notify_only ? apply({ notify_only: null }) : apply({ muted: false }, muted));

  const heading = t(target.bulk ? 'mute.allChats' : 'settings.notificationsSettings');
  const subject = single ? listedTitle(single) : target.title;
  const modes: [MuteMode, string][] = [
    ['all', t('mute.full')],
    ['custom', t('mute.custom')],
    ...(peopleAvailable(single)
      ? [['people', t('chat.info.onlyFromSelectedPeopleId')] satisfies [MuteMode, string]]
      : []),
  ];

  return (
    <Sheet
      open={open}
      onClose={closeMuteOptions}
      locked={isSaving}
      keyboardAware
      accessibilityLabel={heading}
      bodyStyle={styles.body}
      footer={
        <>
          <Announced color={theme.danger}>{error}</Announced>
          <Announced color={theme.danger}>
            {isDateWrong && view === 'choices' && mode !== 'people' && choice.duration === 'date'
              ? t('mute.invalidDate')
              : null}
          </Announced>
          {view === 'status' ? (
            <ButtonPair>
              <Button
                small
                title={t('mute.unmute')}
                onPress={unmute}
                loading={isSaving}
                style={styles.share}
              />
              <Button
                small
                kind="secondary"
                title={t('mute.edit')}
                onPress={() => setIsEditing(true)}
                disabled={isSaving}
                style={styles.share}
              />
            </ButtonPair>
          ) : target.bulk && muted.length > 0 ? (
            <Button
              small
              kind="secondary"
              title={t('mute.unmuteAll')}
              onPress={unmute}
              disabled={isSaving}
            />
          ) : null}
          <ButtonPair>
            {view === 'choices' && (
              <Button
                small
                title={t('academy.manage.saveId')}
                onPress={save}
                loading={isSaving}
                disabled={
                  choosesPeople && members.loaded.kind !== 'ready' && choice.people.length > 0
                }
                style={styles.share}
              />
            )}
            <Button
              small
              kind="ghost"
              title={t('common.cancel')}
              onPress={closeMuteOptions}
              disabled={isSaving}
              style={styles.share}
            />
          </ButtonPair>
        </>
      }
    >
      <View>
        <Txt w="bold" size={19} accessibilityRole="header">
          {heading}
        </Txt>
        {subject ? <Txt dim={2}>{subject}</Txt> : null}
      </View>
      {view === 'nothing' && <Txt>{t('mute.noChats')}</Txt>}
      {view === 'status' && (
        <View>
          <Txt w="bold">{status}</Txt>
          {single?.muted && single.mute?.mode === 'custom' ? (
            <Txt size={13} dim={2}>
              {t('mute.custom')}
            </Txt>
          ) : null}
        </View>
      )}
      {view === 'choices' && (
        <>
          <View style={styles.modes}>
            <RowChoice
              label={heading}
              options={modes.map(([value, title]) => ({ value, title }))}
              value={mode}
              disabled={isSaving}
              onChange={choose}
            />
          </View>
          {mode === 'people' ? (
            <PeopleChoice
              members={members.loaded}
              retry={members.reload}
              selected={choice.people}
              onChange={(people) => change({ people })}
              disabled={isSaving}
            />
          ) : (
            <>
              {mode === 'custom' && (
                <KeptKinds
                  chats={chats}
                  keep={choice.keep}
                  onChange={(keep) => change({ keep })}
                  disabled={isSaving}
                />
              )}
              <DurationChoice choice={choice} onChange={change} disabled={isSaving} />
            </>
          )}
        </>
      )}
    </Sheet>
  );
}

const styles = StyleSheet.create({
  body: { paddingHorizontal: 16, paddingBottom: 12, gap: 10 },
  /** The rows have side padding of their own. */
  modes: { marginHorizontal: -16 },
  share: { flexGrow: 1, flexShrink: 1 },
});
