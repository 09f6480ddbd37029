import { type Ref, useCallback, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n';
import { useStore } from '@/lib/store';
import { focusInPage, Icon, type IconName, Press, SearchField, Txt, useStepBack } from '@/ui/kit';
import { useTheme } from '@/ui/theme';

interface ChatsHeaderProps {
  /** What is searched for; null while nothing is. */
  search: string | null;
  onSearch: (search: string | null) => void;
  onMenu: () => void;
}

export function ChatsHeader({ search, onSearch, onMenu }: ChatsHeaderProps) {
  const { top } = useSafeAreaInsets();
  const opener = useRef<View>(null);
  const close = useCallback(() => {
    onSearch(null);
    requestAnimationFrame(() => focusInPage(opener.current));
  }, [onSearch]);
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

function Search({ text, onChange, onClose }: SearchProps) {
  useStepBack(true, onClose);
  return (
    <>
      <HeaderButton icon="back" label={t('common.back')} onPress={onClose} />
      <SearchField
        label={t('chats.searchYourCommunitiesChats')}
        value={text}
        onChangeText={onChange}
        onKeyPress={({ nativeEvent }) => nativeEvent.key === 'Escape' && onClose()}
      />
    </>
  );
}

interface HeaderButtonProps {
  ref?: Ref<View>;
  icon: IconName;
  label: string;
  onPress: () => void;
}

function HeaderButton({ ref, icon, label, onPress }: HeaderButtonProps) {
  const theme = useTheme();
  return (
    <Press ref={ref} accessibilityLabel={label} onPress={onPress} style={styles.button}>
      <Icon name={icon} size={23} color={theme.ink2} />
    </Press>
  );
}

const styles = StyleSheet.create({
  header: { minHeight: 52, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 6 },
  title: { flex: 1, minWidth: 0, paddingStart: 10 },
  button: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
});
