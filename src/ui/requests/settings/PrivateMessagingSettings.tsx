/*
 * Puts together the owner's screen for private messages. `usePrivateSettings` holds the state for
 * all of it: the loaded record, the action waiting for confirmation and its error. `Messaging`
 * shows the record, and `UpdatesChannel` only asks for an action. Such an action opens the one
 * confirmation at the bottom, which runs it through the hook. Other users get a notice instead,
 * and for them nothing is loaded.
 */
import { StyleSheet, View } from 'react-native';
import { t, type TextKey } from '@/i18n';
import { errText } from '@/lib/error-texts';
import { isPrivateMessagingGroup } from '@/lib/private-requests';
import { useStore } from '@/lib/store';
import { OnceSynced } from '../../common/OnceSynced';
import { openScreen } from '../../common/open-screen';
import { RequestConfirmation } from '../../common/RequestConfirmation';
import {
  type ButtonKind,
  Empty,
  Failure,
  failureOf,
  Header,
  Hint,
  Row,
  SafeScrollView,
  Screen,
  Section,
  SettingsLoadState,
} from '../../kit';
import { MessagingRows } from './MessagingRows';
import { UpdatesChannel } from './UpdatesChannel';
import { type Confirmed, usePrivateSettings } from './use-private-settings';

/**
 * Every action that needs a confirmation has its title, text and kind of button here; the type
 * makes a missing entry an error.
 */
const CONFIRMATIONS: Record<Confirmed, readonly [title: TextKey, text: TextKey, ButtonKind]> = {
  disable_chat: ['privateSettings.disableChat', 'privateSettings.disableChatConfirm', 'danger'],
  create_channel: [
    'privateSettings.createChannel',
    'privateSettings.channelConfirmCreate',
    'primary',
  ],
  archive_channel: [
    'privateSettings.archiveChannel',
    'privateSettings.channelConfirmArchive',
    'danger',
  ],
};

/** For a group's owner: private messages to the team, and the updates channel. */
export const PrivateMessagingSettings = ({ id }: { id: string }) => (
  <GroupPrivateSettings key={id} id={id} />
);

/**
 * Mounted anew for each group through its key, so an open question, an error or the archived mark
 * of one group can't show up in another.
 */
function GroupPrivateSettings({ id }: { id: string }) {
  // Read from the store on every change: an owner who loses the role sees the notice, and an open
  // confirmation closes.
  const isOwner = useStore(
    ({ chats }) => isPrivateMessagingGroup(chats[id]) && chats[id]?.role === 'owner',
  );
  const settings = usePrivateSettings(id, isOwner);
  const { asked, isBusy, askAbout } = settings;
  // With nothing asked the confirmation is closed but still needs words, so the first entry fills
  // in.
  const [title, text, kind] = CONFIRMATIONS[asked ?? 'disable_chat'];
  return (
    <Screen>
      <Header title={t('privateSettings.title')} />
      {isOwner ? (
        <SafeScrollView>
          <Messaging {...settings} />
          <Section>
            <Row
              icon="block"
              title={t('privateRequests.blocksTitle')}
              sub={t('privateRequests.blocksHelp')}
              onPress={() => openScreen('chat/private-blocks', id)}
            />
          </Section>
          <UpdatesChannel groupId={id} isArchived={settings.isArchived} onChange={askAbout} />
          <Hint>{t('privateSettings.channelHelp')}</Hint>
        </SafeScrollView>
      ) : (
        <OnceSynced>
          <Empty icon="lock" title={t('privateSettings.ownerOnly')} />
        </OnceSynced>
      )}
      <RequestConfirmation
        open={isOwner && asked !== null}
        title={t(title)}
        description={t(text)}
        kind={kind}
        error={settings.error}
        busy={isBusy}
        onClose={settings.close}
        onConfirm={settings.confirm}
      />
    </Screen>
  );
}

/**
 * Takes the whole result of the hook, so its state is shared with the confirmation: a change
 * started in either place disables the rows.
 */
function Messaging({
  loaded,
  loadAgain,
  isBusy,
  set,
  askAbout,
}: ReturnType<typeof usePrivateSettings>) {
  if (loaded.kind === 'loading') return <AwaitedRows />;
  // A failure can also come with a loaded record. The rows are hidden then too, so that nobody
  // changes settings on the basis of values that couldn't be refreshed.
  if (loaded.kind === 'failed' || loaded.failure !== undefined) {
    return (
      <Failure
        title={t('privateSettings.loadError')}
        reason={errText(failureOf(loaded))}
        retry={loadAgain}
      />
    );
  }
  return (
    <MessagingRows
      settings={loaded.value}
      isBusy={isBusy}
      onChange={set}
      onDisableChat={() => askAbout('disable_chat')}
    />
  );
}

/**
 * Values for rows that nobody sees. They only have to be valid, because the rows are drawn for
 * their height.
 */
const ANY = { private_chat: 0, private_msg: 0, private_to: 'staff' } as const;

/** Takes the height of the rows, so that the content below doesn't jump. */
const AwaitedRows = () => (
  <View>
    <View aria-hidden {...{ inert: true }} style={styles.awaited}>
      <MessagingRows settings={ANY} isBusy onChange={nothing} onDisableChat={nothing} />
    </View>
    <View style={[StyleSheet.absoluteFill, styles.spinner]}>
      <SettingsLoadState retry={nothing} />
    </View>
  </View>
);

/**
 * Declared after `AwaitedRows`, which is fine because it is read only when that renders, after the
 * module has run. The same holds for the styles.
 */
const nothing = () => undefined;

/**
 * Zero opacity keeps the rows in the layout, which leaving them out wouldn't. The spinner lies
 * over them and is centred in their height.
 */
const styles = StyleSheet.create({
  awaited: { opacity: 0, pointerEvents: 'none' },
  spinner: { justifyContent: 'center' },
});
