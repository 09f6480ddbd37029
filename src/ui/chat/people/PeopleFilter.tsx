/*
 * Edits a draft of the sender filter in a sheet and hands it over only when a button in the footer
 * is pressed. Opening the sheet fills the draft from the current filter, and changing the mode
 * fills it again from that mode's saved list. The member list supplies the rows and, through
 * `filterResult`, the names that go with the chosen ids. Closing the sheet in another way reports
 * nothing, and the next opening starts from the current filter again.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { MOST_SENDERS } from '@/lib/sender-lookup';
import { chatMembers } from '@/lib/store/chats/members';
import {
  Announced,
  Button,
  ButtonPair,
  Chip,
  ScreenAwaited,
  Sheet,
  Txt,
  useLoad,
  chosenByArrows,
} from '../../kit';
import {
  type FilterMode,
  type FilterResult,
  filterResult,
  initialMode,
  isOffered,
  type PeopleFilterState,
} from './filter-choice';
import { PersonRow } from './PersonRow';

interface PeopleFilterProps {
  open: boolean;
  chatId: string;
  state: PeopleFilterState;
  onClose: () => void;
  /**
   * Applying or clearing doesn't call `onClose` here, so whoever handles the result also decides
   * about closing.
   */
  onApply: (result: FilterResult) => void;
}

/** Filters a chat by sender: shows only the chosen people's messages, or hides them. */
export function PeopleFilter({ open, chatId, state, onClose, onApply }: PeopleFilterProps) {
  const [mode, setMode] = useState<FilterMode>('only');
  const [selected, setSelected] = useState<readonly string[]>([]);
  // Changing the mode drops unsaved ticks. With a saved under "only" and b under "hidden", ticking
  // c and then switching to "hidden" shows b; switching back shows a without c.
  const choose = (next: FilterMode) => {
    setMode(next);
    setSelected(state[next]);
  };
  const [wasOpen, setWasOpen] = useState(false);
  // Compares during render rather than in an effect, so the old draft isn't painted first.
  // Recording `open` at once keeps this from looping. Since it acts only on the change to open, a
  // new `state` doesn't overwrite the draft while the user is choosing.
  if (open !== wasOpen) {
    setWasOpen(open);
    if (open) choose(initialMode(state));
  }

  const { loaded, reload } = useLoad(open ? chatId : null, () => chatMembers(chatId));
  // The limit counts for "only"; any number can be hidden. A full list disables the rows that
  // aren't ticked, while ticked ones can still be pressed to make room.
  const isFull = mode === 'only' && selected.length >= MOST_SENDERS;
  // Empty while loading and after a failure. Apply can be pressed even then, and in "only" mode
  // the result has "" for each name.
  const members = loaded.kind === 'ready' ? loaded.value.members : [];
  // New ids go to the end, so the order is that of picking, and `filterResult` keeps it for the
  // names. Saved ids that aren't in the member list have no row, but stay selected and count
  // towards the limit.
  const toggle = (id: string) =>
    setSelected(selected.includes(id) ? selected.filter((one) => one !== id) : [...selected, id]);

  return (
    <Sheet
      open={open}
      onClose={onClose}
      accessibilityLabel={t('chat.filterByPeopleId')}
      bodyStyle={styles.body}
      footer={
        <>
          <Announced size={13} dim={2}>
            {isFull ? t('PeopleFilter.peopleLimit', { count: MOST_SENDERS }) : null}
          </Announced>
          <ButtonPair>
            <Button
              title={t('PeopleFilter.applyPeoplefilter')}
              style={styles.part}
              onPress={() => onApply(filterResult(mode, selected, members, state))}
            />
            <Button
              title={t('PeopleFilter.clearFilterPeoplefilter')}
              kind="secondary"
              style={styles.part}
              onPress={() => onApply({ only: [], hidden: [], names: [] })}
            />
          </ButtonPair>
        </>
      }
    >
      <Txt w="bold" size={17} accessibilityRole="header">
        {t('chat.filterByPeopleId')}
      </Txt>
      <View
        {...chosenByArrows}
        accessibilityRole="radiogroup"
        accessibilityLabel={t('chat.filterByPeopleId')}
        style={styles.modes}
      >
        <Chip isEqual isOn={mode === 'only'} onPress={() => choose('only')}>
          {t('PeopleFilter.showMessagesOnlyFromPeopleISelect')}
        </Chip>
        <Chip isEqual isOn={mode === 'hidden'} onPress={() => choose('hidden')}>
          {t('PeopleFilter.hideMessagesFromPeopleISelectPeoplefilter')}
        </Chip>
      </View>
      <Txt size={13} dim={2}>
        {t(
          mode === 'only'
            ? 'PeopleFilter.youllSeeOnlyTheirMessagesUntilYouPeoplefilter'
            : 'PeopleFilter.theirMessagesAreHiddenOnlyForYouPeoplefilter',
        )}
      </Txt>
      {loaded.kind === 'ready' ? (
        members
          .filter((member) => isOffered(member, mode))
          .map((member) => (
            <PersonRow
              key={member.id}
              member={member}
              isSelected={selected.includes(member.id)}
              disabled={isFull && !selected.includes(member.id)}
              onPress={() => toggle(member.id)}
            />
          ))
      ) : (
        <ScreenAwaited loaded={loaded} retry={reload} />
      )}
    </Sheet>
  );
}

const styles = StyleSheet.create({
  body: { paddingHorizontal: 20, paddingBottom: 8, gap: 12 },
  part: { flex: 1 },
  modes: { flexDirection: 'row', gap: 8 },
});
