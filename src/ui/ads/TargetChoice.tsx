import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { useStore } from '@/lib/store';
import { Avatar, Caption, RowChoice } from '../kit';
import { promotableChats } from './promotable-chats';

interface TargetChoiceProps {
  chosen: string | null;
  onChoose: (chatId: string) => void;
}

/** The community that an advertisement leads to. */
export function TargetChoice({ chosen, onChoose }: TargetChoiceProps) {
  const chats = useStore(promotableChats);
  const label = t('ads.communityToPromoteAds');
  return (
    <View>
      <View style={styles.label}>
        <Caption>{label}</Caption>
      </View>
      <RowChoice
        label={label}
        options={chats.map(({ id, title, avatar }) => ({
          value: id,
          title,
          picture: <Avatar uri={avatar} name={title} seed={id} size={36} />,
        }))}
        value={chosen}
        onChange={onChoose}
      />
    </View>
  );
}

const styles = StyleSheet.create({ label: { marginHorizontal: 16, marginBottom: 4 } });
