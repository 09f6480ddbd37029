/*
 * Draws the bar above the chat list, which swaps its content on one value that the parent owns.
 * While `search` is null it shows the title and two buttons; with any string, even an empty one,
 * it shows the search field. Each change goes up through `onSearch` and comes back as the new
 * `search`.
 */
import { useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n';
import { useStore } from '@/lib/store';
import {
  focusInPage,
  IconButton,
  type IconButtonProps,
  SearchField,
  Txt,
  useEscape,
  useStepBack,
} from '../kit';
import { useTheme } from '../kit/look/theme';

interface ChatsHeaderProps {
  /** The search text; null while not searching. */
  search: string | null;
  onSearch: (search: string | null) => void;
  onMenu: () => void;
}

export function ChatsHeader({ search, onSearch, onMenu }: ChatsHeaderProps) {
  const { top } = useSafeAreaInsets();
  const opener = useRef<View>(null);
  // The search button is not mounted during a search, so its ref is empty until the header has
  // rendered with null. Focusing a frame later gives that render time; focusing at once would find
  // no button.
  const close = () => {
    onSearch(null);
    requestAnimationFrame(() => focusInPage(opener.current));
  };
  return (
    <View style={[styles.header, { marginTop: top }]}>
      {search === null ? (
        <>
          <AppTitle />
          <HeaderButton
            ref={opener}
            icon="search"
            label={t('chats.searchYourCommunitiesChats')}
            onPress={() => onSearch('')}
          />
          <HeaderButton icon="more" label={t('common.moreOptions')} onPress={onMenu} />
        </>
      ) : (
        <Search text={search} onChange={onSearch} onClose={close} />
      )}
    </View>
  );
}

/**
 * The polite live region lets screen readers announce the change between the two texts without
 * interrupting. The offline text is set at 18 instead of 22.
 */
function AppTitle() {
  const isOnline = useStore(({ online }) => online);
  return (
    <View accessibilityLiveRegion="polite" style={styles.title}>
      <Txt
        w="bold"
        size={isOnline ? 22 : 18}
        numberOfLines={2}
        accessibilityRole="header"
        aria-level={1}
      >
        {t(isOnline ? 'chatErgonomics.appTitle' : 'chats.waitingForConnectionChats')}
      </Txt>
    </View>
  );
}

interface SearchProps {
  text: string;
  onChange: (text: string) => void;
  onClose: () => void;
}

/**
 * Mounted only during a search, so both hooks can be passed a constant true.
 */
function Search({ text, onChange, onClose }: SearchProps) {
  useStepBack(true, onClose);
  useEscape(true, onClose);
  return (
    <>
      <HeaderButton icon="back" label={t('common.back')} onPress={onClose} />
      <SearchField
        label={t('chats.searchYourCommunitiesChats')}
        value={text}
        onChangeText={onChange}
      />
    </>
  );
}

/**
 * Size and colour come after the spread, so a caller can't override them.
 */
function HeaderButton(props: Omit<IconButtonProps, 'size' | 'color'>) {
  const { ink2 } = useTheme();
  return <IconButton {...props} size={23} color={ink2} />;
}

const styles = StyleSheet.create({
  header: { minHeight: 52, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 6 },
  title: { flex: 1, minWidth: 0, paddingStart: 10 },
});
