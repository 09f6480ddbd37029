import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Announced, Button, Header, SafeKeyboardScrollView, Screen } from '../kit';
import { useTheme } from '../kit/look/theme';

interface CardScreenProps {
  title: string;
  /** The fields. */
  children: ReactNode;
  /** What is missing before it can be posted, if that isn't obvious. */
  problem: string | null;
  /** Of the button that posts it. */
  postTitle: string;
  isReady: boolean;
  isPosting: boolean;
  onPost: () => void;
}

/** A screen that posts a special kind of message: its fields, and the button that posts it. */
export function CardScreen(props: CardScreenProps) {
  const theme = useTheme();
  return (
    <Screen>
      <Header title={props.title} />
      <SafeKeyboardScrollView bottomOffset={24} contentContainerStyle={styles.form}>
        {props.children}
        <View style={styles.foot}>
          <Announced size={13.5} color={theme.danger}>
            {props.problem}
          </Announced>
          <Button
            title={props.postTitle}
            disabled={!props.isReady}
            loading={props.isPosting}
            onPress={props.onPost}
          />
        </View>
      </SafeKeyboardScrollView>
    </Screen>
  );
}

const styles = StyleSheet.create({
  form: { gap: 8, paddingHorizontal: 16 },
  foot: { gap: 10, marginTop: 16 },
});
