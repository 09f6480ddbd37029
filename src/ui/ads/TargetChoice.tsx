import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { useStore } from '@/lib/store';
import { Avatar, CutText, Icon, Press, Txt, walkedByArrows } from '../kit';
import { useTheme } from '../kit/look/theme';
import { promotableChats } from './promotable-chats';

interface TargetChoiceProps {
  chosen: string | null;
  onChoose: (chatId: string) => void;
}

/** The community that an advertisement leads to. */
export function TargetChoice({ chosen, onChoose }: TargetChoiceProps) {
  const theme = useTheme();
  const chats = useStore(promotableChats);
  const label = t('ads.communityToPromoteAds');
  return (
    <View {...walkedByArrows} role="radiogroup" aria-label={label}>
      <Txt w="bold" size={14} dim={2} accessibilityRole="header" style={styles.label}>
        {label}
      </Txt>
      {chats.map(({ id, title, avatar }) => (
        <Press
          key={id}
          accessibilityRole="radio"
          accessibilityLabel={title}
          accessibilityState={{ checked: id === chosen }}
          onPress={() => onChoose(id)}
          style={styles.chat}
        >
          <Avatar uri={avatar} name={title} seed={id} size={36} />
          <CutText lines={1} size={16} style={styles.title}>
            {title}
          </CutText>
          {id === chosen && <Icon name="check" color={theme.accent} />}
        </Press>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  label: { marginHorizontal: 16, marginBottom: 4 },
  chat: {
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 16,
    paddingVertical: 6,
  },
  title: { flex: 1, minWidth: 0 },
});
