import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { useTheme } from '@/ui/theme';
import { leavesFocus, Press, Txt, underWhite } from '../../kit';

interface AssistantChipProps {
  name: string;
  isOn: boolean;
  onPress: () => void;
}

/** Turns the next text into a question to the chat's assistant. */
export function AssistantChip({ name, isOn, onPress }: AssistantChipProps) {
  const theme = useTheme();
  return (
    <Press
      accessibilityState={{ selected: isOn }}
      onPress={onPress}
      hitSlop={4}
      {...leavesFocus}
      style={[
        styles.chip,
        { backgroundColor: isOn ? underWhite(theme, theme.accent) : theme.accentSoft },
      ]}
    >
      <Txt size={13.5} w="bold" numberOfLines={1} color={isOn ? theme.accentInk : theme.accent}>
        {isOn ? t('chat.yourQuestionWillBeSentToId', { name }) : t('chat.askId', { name })}
      </Txt>
    </Press>
  );
}

const styles = StyleSheet.create({
  chip: {
    alignSelf: 'flex-start',
    maxWidth: '100%',
    minHeight: 36,
    justifyContent: 'center',
    borderRadius: 18,
    marginTop: 8,
    marginHorizontal: 10,
    paddingHorizontal: 14,
  },
});
