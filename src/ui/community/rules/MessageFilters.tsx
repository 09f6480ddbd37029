/*
 * Lets whoever may run a community decide what happens to messages with listed words, phone
 * numbers, email addresses or links. The page checks the right first, then the stored filters are
 * loaded, and the form appears once they are ready. The form keeps just the user's changes, apart
 * from the loaded record, and lays them over it for display. Saving loads the record again, lays
 * the same changes over that newer copy and sends the whole result.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t, type TextKey } from '@/i18n';
import { ask } from '@/lib/ask';
import { insist } from '@/lib/carry-out';
import type { FilterAction, MessageFiltersRecord } from '@/lib/records';
import { toast } from '@/lib/toast';
import { CommunityPage } from '../../common/CommunityPage';
import {
  Button,
  Chip,
  goBack,
  Input,
  SafeKeyboardScrollView,
  Section,
  ScreenAwaited,
  Txt,
  useFormSaving,
  useLoad,
  chosenByArrows,
} from '../../kit';
import { SwitchLine } from '../../kit/choices/SwitchLine';
import { wordsIn } from './words';

/** The owner's filters for words, numbers and links in messages. */
export const MessageFilters = ({ id }: { id: string }) => (
  <CommunityPage
    id={id}
    title={t('chat.filters.messageFiltersId')}
    may={({ canRunCommunity }) => canRunCommunity}
  >
    {() => <LoadedFilters chatId={id} />}
  </CommunityPage>
);

/**
 * Called both to fill the form and again at the start of each save, so it must return the server's
 * present record and not a remembered one.
 */
const loadFilters = async (chatId: string): Promise<MessageFiltersRecord> =>
  (await ask('GET /chats/:id/filters', { id: chatId })).filters;

/**
 * Holds back the form until there is a record, so FiltersForm can read its fields without checking
 * for a missing value. While loading or after a failure the waiting screen takes its place, with
 * reload as its retry.
 */
function LoadedFilters({ chatId }: { chatId: string }) {
  const { loaded, reload } = useLoad(chatId, () => loadFilters(chatId));
  return loaded.kind === 'ready' ? (
    <FiltersForm chatId={chatId} held={loaded.value} />
  ) : (
    <ScreenAwaited loaded={loaded} retry={reload} />
  );
}

/**
 * The first entry of each row is a field of the filters record. It selects the value to show,
 * becomes the key of the edit and identifies the row for React, so it must match the record's
 * spelling.
 */
const CONTACTS: readonly (readonly [
  'phones' | 'emails' | 'links',
  title: TextKey,
  sub: TextKey,
])[] = [
  ['phones', 'chat.filters.phoneNumbersId', 'chat.filters.anyNumberWith7OrMoreDigitsId'],
  [
    'emails',
    'chat.filters.emailAddressesId',
    'chat.filters.includesAddressesFormattedToEvadeDetectionId',
  ],
  ['links', 'chat.filters.linksId', 'chat.filters.websitesAndLinksToOtherAccountsAndId'],
];

interface FiltersFormProps {
  chatId: string;
  /** The server's values. Edits stay when these are loaded again. */
  held: MessageFiltersRecord;
}

/**
 * Two states hold the changes: the chosen actions and switch in edited, and the raw text of the
 * word box in typed. Neither is copied from held at the start, so an untouched field follows held
 * when that changes.
 */
function FiltersForm({ chatId, held }: FiltersFormProps) {
  const [edited, setEdited] = useState<Partial<MessageFiltersRecord>>({});
  // Undefined means the box was never touched, and the stored words are shown. An emptied box is
  // '' instead, which counts as an edit and clears the list on saving.
  const [typed, setTyped] = useState<string>();
  const [isSaving, sendForm] = useFormSaving(edited, typed);
  // For display alone. The save builds its own merge, since held may be older than the server's
  // record by then.
  const filters = { ...held, ...edited };
  const edit = (part: Partial<MessageFiltersRecord>) => setEdited({ ...edited, ...part });
  // Reads, merges and writes in that order. Edited fields win over the newly loaded ones, and the
  // rest go back as the server had them. For example, if just links was edited here and phones
  // changed elsewhere, the body carries both changes. It loads afresh on each run, so running it
  // again doesn't reuse an older record.
  const save = async () => {
    // Other fields may have been changed on another device meanwhile.
    const now = { ...(await loadFilters(chatId)), ...edited };
    // The text is split into words here and not while typing, so the box keeps half-typed lines,
    // commas and blank lines as they are. Untouched text leaves the newest list, not the one first
    // shown.
    const words = typed === undefined ? now.words : wordsIn(typed);
    // With words on the list, "off" becomes "block", since the owner wants them filtered.
    const isIdle = words.length > 0 && now.words_mode === 'off';
    // With two words and "off" this gives "block". With no words "off" stays, and "mask", "hide"
    // or "block" stay whatever the list holds.
    const words_mode = isIdle ? 'block' : now.words_mode;
    await ask('PUT /chats/:id/filters', { id: chatId, body: { ...now, words, words_mode } });
  };
  return (
    <SafeKeyboardScrollView>
      <Section title={t('chat.filters.blockedWordsId')}>
        <View style={styles.words}>
          <Input
            multiline
            accessibilityLabel={t('chat.filters.blockedWordsId')}
            placeholder={t('chat.filters.enterOneWordOrPhrasePerLineId')}
            value={typed ?? held.words.join('\n')}
            onChangeText={setTyped}
            style={styles.box}
          />
        </View>
        <ActionChoice
          title={t('chat.filters.whenAMessageContainsOneOfTheseId')}
          sub={t('chat.filters.hidingReplacesTheWordWithDotsBlockingId')}
          value={filters.words_mode}
          onChange={(action) => edit({ words_mode: action })}
        />
      </Section>
      <Section title={t('chat.filters.contactInformationId')}>
        {CONTACTS.map(([field, title, sub]) => (
          <ActionChoice
            key={field}
            title={t(title)}
            sub={t(sub)}
            value={filters[field]}
            onChange={(action) => edit({ [field]: action })}
          />
        ))}
      </Section>
      <Section>
        <SwitchLine
          title={t('chat.filters.exemptAdminsId')}
          sub={t('chat.filters.filtersApplyOnlyToMembersId')}
          isOn={filters.staff_exempt}
          onChange={(isOn) => edit({ staff_exempt: isOn })}
        />
      </Section>
      <Button
        title={t('academy.manage.saveId')}
        loading={isSaving}
        onPress={() =>
          sendForm(
            () => insist(save),
            () => {
              toast(t('chat.filters.filtersSavedId'));
              goBack();
            },
          )
        }
        style={styles.save}
      />
    </SafeKeyboardScrollView>
  );
}

/**
 * Each inner array is one line of chips, so the four actions form two lines of two. The chips in a
 * line share its width, which keeps labels in two columns.
 */
const ACTIONS: readonly (readonly (readonly [FilterAction, TextKey])[])[] = [
  [
    ['off', 'chat.filters.allow'],
    ['mask', 'chat.filters.hideMatchingTextId'],
  ],
  [
    ['hide', 'chat.filters.hideMessageContentsId'],
    ['block', 'chat.filters.blockTheMessageId'],
  ],
];

/**
 * The parent owns the value: a press only reports the action, and the chip lights up once the new
 * value comes back in.
 */
interface ActionChoiceProps {
  title: string;
  sub: string;
  value: FilterAction;
  onChange: (action: FilterAction) => void;
}

/** Chooses what happens to messages that a filter catches. */
const ActionChoice = ({ title, sub, value, onChange }: ActionChoiceProps) => (
  <View style={styles.choice}>
    <Txt size={16}>{title}</Txt>
    <Txt size={13} dim={3}>
      {sub}
    </Txt>
    <View
      {...chosenByArrows}
      accessibilityRole="radiogroup"
      accessibilityLabel={title}
      style={styles.actions}
    >
      {ACTIONS.map((line, index) => (
        <View key={index} style={styles.line}>
          {line.map(([action, label]) => (
            <Chip key={action} isEqual isOn={action === value} onPress={() => onChange(action)}>
              {t(label)}
            </Chip>
          ))}
        </View>
      ))}
    </View>
  </View>
);

const styles = StyleSheet.create({
  words: { padding: 12 },
  /** A long list scrolls inside, so that what is below stays in reach. */
  box: { minHeight: 110, maxHeight: 260, textAlignVertical: 'top' },
  choice: { paddingHorizontal: 16, paddingVertical: 12, gap: 2 },
  actions: { gap: 8, marginTop: 8 },
  line: { flexDirection: 'row', gap: 8 },
  save: { margin: 16, marginTop: 24 },
});
