/*
 * Edits the mention preferences that the server keeps: who may notify the user by a mention, who
 * is blocked, and the quiet periods. The record is loaded first, and `Form` is mounted once it is
 * ready. `Form` holds only the fields the user has changed and lays them over the loaded record
 * for display. On saving, the same edits are laid over a newly loaded record, and the whole result
 * is sent.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { ask } from '@/lib/ask';
import { insist } from '@/lib/carry-out';
import { router } from '@/lib/navigation';
import type { MentionPrefsRecord } from '@/lib/records';
import { toast } from '@/lib/toast';
import {
  AddButton,
  Button,
  Caption,
  FramedRows,
  Header,
  Input,
  RowChoice,
  SafeKeyboardScrollView,
  Screen,
  ScreenAwaited,
  Txt,
  useFormSaving,
  useLoad,
} from '../../kit';
import {
  formOf,
  inputOf,
  isPeriod,
  type MentionForm,
  NEW_PERIOD,
  type QuietPeriod,
} from './mention-form';
import { QuietHours } from './QuietHours';

/**
 * Serves both the first display and `save`, which calls it again just before writing.
 */
async function loadPrefs(): Promise<MentionPrefsRecord> {
  const answer = await ask('GET /me/mentions');
  return answer.prefs;
}

export function MentionSettings() {
  // Keeps what the user is writing when they come back.
  const { loaded, reload } = useLoad('mentions', loadPrefs, { stays: true });
  return (
    <Screen>
      <Header title={t('settings.mentionsMentions')} />
      {loaded.kind === 'ready' ? (
        <Form prefs={loaded.value} />
      ) : (
        <ScreenAwaited loaded={loaded} retry={reload} />
      )}
    </Screen>
  );
}

/**
 * The server takes only whole records, so this first loads what other devices have changed. Returns
 * how many of the usernames don't exist.
 */
async function save(edits: Partial<MentionForm>): Promise<number> {
  // The edits are spread last, so they win, while untouched fields come from the fresh record. If
  // the user changed `mode` here and another device changed `blocked`, both changes survive. A
  // field is replaced as a whole: edited `quiet` periods aren't merged with newer ones.
  const input = inputOf({ ...formOf(await loadPrefs()), ...edits }, new Date());
  const { prefs } = await ask('PUT /me/mentions', { body: input });
  const sent = input.allow.length + input.blocked.length;
  // If three allowed and two blocked names were sent and the answer holds four in all, the result
  // is 1.
  return sent - prefs.allow.length - prefs.blocked.length;
}

/**
 * The choices appear in this order. `satisfies` makes a mode that the form doesn't know a type
 * error.
 */
const MODES = [
  ['all', t('settings.mentionsFromEveryoneMentions'), t('settings.mentionsFollowGroupMute')],
  [
    'except',
    t('settings.mentionsFromSelectedPeopleMentions'),
    t('settings.youWontGetMentionNotificationsFromAnyoneMentions'),
  ],
  [
    'none',
    t('settings.muteAllMentionsMentions'),
    t('settings.youWontGetAnyMentionNotificationsMentions'),
  ],
] satisfies [MentionForm['mode'], string, string][];

function Form({ prefs }: { prefs: MentionPrefsRecord }) {
  // Must hold only what the user touched. If it were filled with the whole form, `save` would
  // write old values over changes made on other devices.
  const [edits, setEdits] = useState<Partial<MentionForm>>({});
  // Leaving the mode "except" only hides the allowed names: their text stays in the form and
  // returns with that mode.
  const form = { ...formOf(prefs), ...edits };
  const change = (part: Partial<MentionForm>) => setEdits((old) => ({ ...old, ...part }));
  // Builds a new list with one place replaced, or dropped if the period is null, as `flatMap`
  // flattens the empty array to nothing. With periods a, b, c, null at place 1 leaves a, c.
  const changePeriod = (place: number, period: QuietPeriod | null) =>
    change({ quiet: form.quiet.flatMap((one, at) => (at !== place ? [one] : (period ?? []))) });
  const [isSaving, sendForm] = useFormSaving(edits);

  const submit = () => {
    // Periods are checked only on saving, so they may be incomplete while they are edited. An
    // empty list passes, which allows having no quiet hours.
    if (!form.quiet.every(isPeriod)) {
      toast(t('settings.pickDaysForEachQuietPeriodAndMentions'), 'err');
      return;
    }
    sendForm(
      () => insist(() => save(edits)),
      (unknown) => {
        // Unknown usernames don't make the save fail. They only change the text of the toast, and
        // the screen closes in both cases.
        toast(
          t(
            unknown > 0
              ? 'settings.settingsSavedSomeUsernamesCouldntBeFoundMentions'
              : 'admin.savedMoney',
          ),
        );
        router.back();
      },
    );
  };

  return (
    <SafeKeyboardScrollView bottomOffset={60} contentContainerStyle={styles.form}>
      <Caption>{t('settings.whoCanMentionYouMentions')}</Caption>
      <FramedRows>
        <RowChoice
          label={t('settings.whoCanMentionYouMentions')}
          options={MODES.map(([value, title, sub]) => ({ value, title, sub }))}
          value={form.mode}
          onChange={(mode) => change({ mode })}
        />
      </FramedRows>
      {form.mode === 'except' && (
        <People
          title={t('settings.allowedPeopleMentions')}
          placeholder={t('examples.usernames')}
          hint={t('settings.enterUsernamesSeparatedBySpacesMentions')}
          value={form.allow}
          onChange={(allow) => change({ allow })}
        />
      )}
      <People
        title={t('settings.blockedFromMentioningYouMentions')}
        placeholder={t('examples.username')}
        hint={t('settings.youWontGetMentionNotificationsFromTheseMentions')}
        value={form.blocked}
        onChange={(blocked) => change({ blocked })}
      />
      <Caption>{t('settings.quietHoursMentions')}</Caption>
      {form.quiet.map((period, place) => (
        <QuietHours
          key={place}
          period={period}
          onChange={(next) => changePeriod(place, next)}
          onDelete={() => changePeriod(place, null)}
        />
      ))}
      <AddButton
        title={t('settings.addQuietHoursMentions')}
        onPress={() => change({ quiet: [...form.quiet, NEW_PERIOD] })}
      />
      <View style={styles.end}>
        <Txt size={12.5} dim={3}>
          {t('settings.mentionsStillAppearInChatsDuringQuietMentions')}
        </Txt>
        <Button title={t('academy.manage.saveId')} loading={isSaving} onPress={submit} />
      </View>
    </SafeKeyboardScrollView>
  );
}

interface PeopleProps {
  title: string;
  placeholder: string;
  hint: string;
  value: string;
  onChange: (value: string) => void;
}

/**
 * The names stay one string, just as typed. They are counted as separate names only after
 * `inputOf` has run in `save`, so nothing is split or corrected during typing.
 */
const People = ({ title, placeholder, hint, value, onChange }: PeopleProps) => (
  <>
    <Caption>{title}</Caption>
    <Input
      ltr
      code
      accessibilityLabel={title}
      placeholder={placeholder}
      value={value}
      onChangeText={onChange}
    />
    <Txt size={12.5} dim={3}>
      {hint}
    </Txt>
  </>
);

const styles = StyleSheet.create({
  form: { gap: 8, paddingHorizontal: 16 },
  end: { gap: 16, marginTop: 8 },
});
