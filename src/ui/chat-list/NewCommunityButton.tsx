/*
 * Floats a round button over the chat list that opens the screen for a new community. Its place
 * depends on the window's width and on whether the chats tab is selected.
 */
import { useNavigationState } from 'expo-router/react-navigation';
import { use } from 'react';
import { StyleSheet, useWindowDimensions } from 'react-native';
import { t } from '@/i18n';
import { router } from '@/lib/navigation';
import { besideText, FloatingChatBarHeight, Icon, Press, underWhite } from '../kit';
import { useTheme } from '../kit/look/theme';

export function NewCommunityButton() {
  const theme = useTheme();
  // Added to the bottom margin only while the chats tab is selected: a bar of 60 puts the button
  // at 78, otherwise it sits at 18.
  const barHeight = use(FloatingChatBarHeight);
  const { width } = useWindowDimensions();
  // While another tab is selected, the screen itself ends above the bar.
  const isChosen = useNavigationState(({ routes, index }) => routes[index]?.name === 'chats');
  return (
    <Press
      accessibilityLabel={t('chats.newCommunityChats')}
      onPress={() => router.push('/community/new')}
      style={[
        styles.button,
        {
          end: 18 + besideText(width),
          bottom: 18 + (isChosen ? barHeight : 0),
          backgroundColor: underWhite(theme, theme.send),
        },
      ]}
    >
      <Icon name="edit" size={24} color={theme.accentInk} />
    </Press>
  );
}

/**
 * The radius is half the side, which makes the button a circle; change the three numbers together.
 */
const styles = StyleSheet.create({
  button: {
    position: 'absolute',
    width: 56,
    height: 56,
    borderRadius: 28,
    alignItems: 'center',
    justifyContent: 'center',
    boxShadow: '0 4px 12px rgba(0, 0, 0, 0.2)',
  },
});
