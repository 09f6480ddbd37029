/*
 * Lets whoever may run a community switch its trading signals on and choose who posts them, down
 * to a list of named people. Changes take effect at once, without a save button. Each control
 * describes its change as a function of the latest record, and one hook passes it to the request
 * and puts the record that comes back in place of the loaded one. The hook also tells which
 * controls are still being saved, and the rows use that to show progress or refuse presses.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t, type TextKey } from '@/i18n';
import { labelled } from '@/i18n/format';
import { localizeDisplayName } from '@/i18n/server';
import { ask } from '@/lib/ask';
import { insist } from '@/lib/carry-out';
import { errText } from '@/lib/error-texts';
import type { SignalPosters, SignalsModeRecord, UserRecord } from '@/lib/records';
import { sync } from '@/lib/store';
import { toast } from '@/lib/toast';
import { CommunityPage } from '../../common/CommunityPage';
import {
  Button,
  IconButton,
  Input,
  Row,
  RowChoice,
  SafeKeyboardScrollView,
  ScreenAwaited,
  Section,
  Switch,
  Txt,
  useChanges,
  useLoad,
} from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { PersonRow } from '../PersonRow';
import { typedUsername } from '../typed-username';

/** The owner turns a community's trading signals on, and chooses who posts them. */
export const SignalsSettings = ({ id }: { id: string }) => (
  <CommunityPage
    id={id}
    title={t('chat.audit.signalsId')}
    may={({ canRunCommunity }) => canRunCommunity}
  >
    {() => <Settings chatId={id} />}
  </CommunityPage>
);

/**
 * One request carries one kind of change. The posters variant holds the complete new list, so
 * adding or removing one person means sending all the others too.
 */
type ModeChange = { enabled: boolean } | { who: SignalPosters } | { posters: string[] };

const loadMode = (chatId: string): Promise<SignalsModeRecord> =>
  ask('GET /chats/:id/signals-mode', { id: chatId });

/**
 * Takes a function instead of a finished body because there are two ways to send it. The first
 * builds the body from the record in hand; the second loads the record again and builds it from
 * that. A fixed list of posters would carry old entries into the second and could undo a change
 * made elsewhere.
 */
async function saveMode(
  chatId: string,
  latest: SignalsModeRecord,
  next: (latest: SignalsModeRecord) => ModeChange,
): Promise<SignalsModeRecord> {
  const save = async (now: SignalsModeRecord) =>
    ask('PUT /chats/:id/signals-mode', { id: chatId, body: next(now) });
  const mode = await insist(
    () => save(latest),
    async () => save(await loadMode(chatId)),
  );
  // Not awaited, so the control doesn't stay busy until the chats are up to date.
  void sync(true); // updates the chat's record
  return mode;
}

/**
 * Joins the loaded record with the tracking of changes. Everything below saves through it, so the
 * parts of the screen share one record and one set of running changes.
 */
function useSignalsMode(chatId: string) {
  const { loaded, reload, edit } = useLoad(chatId, () => loadMode(chatId));
  const [changing, change] = useChanges('in turn');
  return {
    loaded,
    reload,
    changing,
    // The control is the name under which a change is tracked: 'signals', 'add', a poster's id, or
    // 'who' together with its target value. Rows look up the same name in changing, so the two
    // must agree.
    save: (
      control: Parameters<typeof change>[0],
      next: (latest: SignalsModeRecord) => ModeChange,
      outcome?: Parameters<typeof change<SignalsModeRecord | undefined>>[2],
    ) => void change(control, () => edit((latest) => saveMode(chatId, latest, next)), outcome),
  };
}

/**
 * Shows the posters' choice only while signals are on, and the list of people only when that
 * choice is "list". Both depend on the loaded record, so they appear after the server has answered
 * and not at the press.
 */
function Settings({ chatId }: { chatId: string }) {
  const mode = useSignalsMode(chatId);
  const { loaded, reload, changing, save } = mode;
  if (loaded.kind !== 'ready') {
    return <ScreenAwaited loaded={loaded} retry={reload} />;
  }
  const { signals, who, posters } = loaded.value;
  return (
    <SafeKeyboardScrollView>
      <Section>
        <Row
          icon="signal"
          title={t('chat.signalssettings.signalsCommunityId')}
          sub={t('chat.signalssettings.signalsWithAnEntryPriceStopLossId')}
          right={
            <Switch
              value={signals}
              disabled={changing.size > 0}
              onValueChange={(isOn) => save('signals', () => ({ enabled: isOn }))}
            />
          }
        />
      </Section>
      {signals && (
        <Section title={t('chat.signalssettings.whoCanPostSignalsId')}>
          <WhoPosts
            value={who}
            onChange={(next) => save({ of: 'who', to: next }, () => ({ who: next }))}
            isSaving={(next) => changing.get('who') === next}
          />
        </Section>
      )}
      {signals && who === 'list' && <Posters posters={posters} mode={mode} />}
    </SafeKeyboardScrollView>
  );
}

/**
 * Rows appear in this order, from the narrowest group to the widest.
 */
const CHOICES: readonly (readonly [SignalPosters, title: TextKey, sub: TextKey])[] = [
  ['owner', 'chat.signalssettings.onlyMe', 'chat.signalssettings.onlyYouCanPostSignalsId'],
  [
    'admins',
    'chat.signalssettings.adminsId',
    'chat.signalssettings.anyAdminWithPostingPermissionId',
  ],
  ['list', 'chat.info.selectedPeopleOnlyId', 'chat.signalssettings.adminsAndMembersYouChooseId'],
  [
    'everyone',
    'chat.signalssettings.allMembersId',
    'chat.signalssettings.anyMemberCanPostASignalId',
  ],
];

interface WhoPostsProps {
  value: SignalPosters;
  onChange: (who: SignalPosters) => void;
  /**
   * Asked for each choice. It is true just for the one being switched to, so the progress shows
   * there and not on the choice still in force.
   */
  isSaving: (who: SignalPosters) => boolean;
}

const WhoPosts = ({ value, onChange, isSaving }: WhoPostsProps) => (
  <RowChoice
    actsAtOnce
    label={t('chat.signalssettings.whoCanPostSignalsId')}
    options={CHOICES.map(([who, title, sub]) => ({ value: who, title: t(title), sub: t(sub) }))}
    value={value}
    isSaving={isSaving}
    onChange={onChange}
  />
);

/** The server also accepts an id, since not everybody has a username. */
const handleOf = ({ id, username }: UserRecord): string => username || id;

interface PostersProps {
  posters: readonly UserRecord[];
  mode: ReturnType<typeof useSignalsMode>;
}

/**
 * Gets the hook's result from its parent instead of calling the hook itself, which would load a
 * second record that doesn't see the other controls' changes.
 */
function Posters({ posters, mode: { changing, save } }: PostersProps) {
  const theme = useTheme();
  const [typed, setTyped] = useState('');
  const add = () => {
    const name = typed.trim().replace(/^@/, '');
    if (name === '') return;
    // Clears the box only if it still holds the text that was sent, so a name typed during the
    // request survives.
    const empty = () => setTyped((now) => (now === typed ? '' : now)); // the next may be typed
    // Sends the handles already on the list plus the new one. The Set drops a name that is already
    // there, so adding somebody twice leaves one entry. Sending alone doesn't prove success, hence
    // the look at the returned list below.
    save(
      'add',
      (latest) => ({
        posters: [...new Set([...latest.posters.map(handleOf), name])],
      }),
      {
        // Clears the name here too, unlike the case below where nobody was found: there the text
        // stays so that a typing mistake can be corrected.
        failed: (error) => {
          empty();
          toast(errText(error), 'err');
        },
        done: (latest) => {
          // The server ignores people who aren't members.
          if (latest?.posters.some(({ username }) => username === name)) empty();
          else toast(t('chat.signalssettings.noMemberInThisCommunityHasThatId'), 'err');
        },
      },
    );
  };
  // Compares ids, which also works for people without a username, then turns the rest into
  // handles. The id doubles as the control's name, so only this person's button is disabled while
  // it runs.
  const remove = ({ id }: UserRecord) =>
    save(id, (latest) => ({
      posters: latest.posters.filter((other) => other.id !== id).map(handleOf),
    }));
  return (
    <Section title={t('chat.signalssettings.membersAllowedToPostId')}>
      {posters.length === 0 && (
        <Txt dim={2} style={styles.none}>
          {t('chat.signalssettings.youHaventAddedAnyoneYetId')}
        </Txt>
      )}
      {posters.map((poster) => (
        <PersonRow key={poster.id} person={poster}>
          <IconButton
            icon="close"
            label={labelled(
              t('EmojiGifPanel.removeEmojigifpanel'),
              localizeDisplayName(poster.name),
            )}
            color={theme.ink2}
            disabled={changing.has(poster.id)}
            onPress={() => remove(poster)}
          />
        </PersonRow>
      ))}
      <View style={styles.adding}>
        <Input
          ltr
          code
          placeholder={t('examples.username')}
          value={typed}
          onChangeText={(text) => setTyped(typedUsername(text))}
          onSubmitEditing={add}
          style={styles.field}
        />
        <Button title={t('academy.manage.addId')} loading={changing.size > 0} onPress={add} />
      </View>
    </Section>
  );
}

/**
 * The zero minimum width lets the field shrink beside the button when space is short.
 */
const styles = StyleSheet.create({
  none: { padding: 16 },
  adding: { flexDirection: 'row', alignItems: 'center', gap: 8, padding: 12 },
  field: { flex: 1, minWidth: 0 },
});
