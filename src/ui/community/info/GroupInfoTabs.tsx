/*
 * Shows one list at a time below a shared header. The header and the tabs are passed into the
 * list, so they scroll with it and are rendered anew by the next one. To hide that change, each
 * list reports its offset through `onScrolled`, and `choose` hands the last one to the next list
 * as `startAt`.
 */
import { type ReactElement, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t, type TextKey } from '@/i18n';
import { ChatFilesList } from '../../files/ChatFilesList';
import { columns, TabChips } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { ChatMembersList } from '../members/ChatMembersList';

/**
 * The order here is the order of the tabs. Except for `members`, the keys are also passed to the
 * files list as its `startTab`.
 */
const TABS = {
  members: 'chatErgonomics.members',
  media: 'chatErgonomics.media',
  links: 'chat.files.linksId',
  voice: 'chatErgonomics.voice',
} satisfies Record<string, TextKey>;

type Tab = keyof typeof TABS;

interface GroupInfoTabsProps {
  id: string;
  /** Scrolls with each list. */
  header: ReactElement;
}

/** A chat's members and media, in tabs below its card. */
export function GroupInfoTabs({ id, header }: GroupInfoTabsProps) {
  const theme = useTheme();
  const [tab, setTab] = useState<Tab>('members');
  const [hasMoved, setHasMoved] = useState(false);
  /** Where the last list was scrolled to. The next one starts there, so the tabs don't move. */
  const scrolled = useRef(0);
  // Apart from the ref, because scrolling must not render the tabs again, while a new list needs a
  // fixed start.
  const [startAt, setStartAt] = useState(0);
  const chips = Object.entries(TABS).map(([key, label]) => ({ key, label: t(label) }));
  const choose = (next: string) => {
    setHasMoved(true);
    // Copied only when a tab is chosen. If the list was at 240, the next one starts at 240, and
    // further scrolling changes just the ref.
    setStartAt(scrolled.current);
    setTab(next as Tab);
  };
  const top = (
    <View>
      {header}
      <View
        style={[
          columns.text,
          styles.tabs,
          { backgroundColor: theme.surface, borderColor: theme.line },
        ]}
      >
        <TabChips chips={chips} selected={tab} onSelect={choose} hasMoved={hasMoved} />
      </View>
    </View>
  );
  const place = {
    startAt,
    onScrolled: (offset: number) => {
      scrolled.current = offset;
    },
  };
  return tab === 'members' ? (
    <ChatMembersList id={id} header={top} {...place} />
  ) : (
    <ChatFilesList key={tab} id={id} startTab={tab} groupHeader={top} {...place} />
  );
}

const styles = StyleSheet.create({
  tabs: { borderTopWidth: StyleSheet.hairlineWidth, borderBottomWidth: StyleSheet.hairlineWidth },
});
