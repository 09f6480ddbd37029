/*
 * Lets the user choose the interface font percent and see its effect on sample content. The
 * percent is kept by the theme module and not by this screen: the slider and the reset button both
 * write it with `setInterfaceFontPercent`, and the hook brings the new value back. The choice
 * applies at once, so there is no save step.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { dateNow } from '@/platform/time';
import { ChatListRow } from '../../chat-row';
import { Button, Header, SafeScrollView, Screen, Txt } from '../../kit';
import {
  DEFAULT_INTERFACE_FONT_PERCENT,
  INTERFACE_FONT_STEPS,
  radius,
  setInterfaceFontPercent,
  useInterfaceFontPercent,
  useTheme,
} from '../../kit/look/theme';
import { SampleBubble } from '../SampleBubble';
import { StepSlider } from './StepSlider';

/** Sets the text size of the whole app. */
export function FontSize() {
  const theme = useTheme();
  const percent = useInterfaceFontPercent();
  const card = [styles.card, { backgroundColor: theme.surface, borderColor: theme.line }];
  return (
    <Screen>
      <Header title={t('fontSize.title')} />
      <SafeScrollView contentContainerStyle={styles.content}>
        <View style={card}>
          <Txt dim={2}>{t('fontSize.description')}</Txt>
          <StepSlider
            label={t('fontSize.title')}
            steps={INTERFACE_FONT_STEPS}
            value={percent}
            onChange={setInterfaceFontPercent}
          />
        </View>
        <View style={card}>
          <Txt w="bold" accessibilityRole="header">
            {t('fontSize.preview')}
          </Txt>
          <Preview />
        </View>
        <Button
          kind="secondary"
          title={t('fontSize.reset')}
          disabled={percent === DEFAULT_INTERFACE_FONT_PERCENT}
          onPress={() => setInterfaceFontPercent(DEFAULT_INTERFACE_FONT_PERCENT)}
        />
      </SafeScrollView>
    </Screen>
  );
}

/**
 * Builds its chat from a literal record, so the sample row needs no real chat in the store.
 */
function Preview() {
  const theme = useTheme();
  // Passes the function itself, so React calls it for the first render only. The time in the
  // sample row then stays the same while the slider renders the screen again.
  const [openedAt] = useState(dateNow);
  const text = t('settings.goodMorningHowsTheMarketTodayChat');
  return (
    <>
      <View style={styles.row}>
        <ChatListRow
          chat={{
            id: 'font-preview',
            kind: 'group',
            title: t('fontSize.exampleGroup'),
            unread: 2,
            last_text: text,
            last_at: openedAt,
          }}
        />
      </View>
      <SampleBubble text={text} style={{ ...styles.bubble, backgroundColor: theme.surface2 }} />
      <Button disabled kind="secondary" title={t('fontSize.exampleButton')} />
    </>
  );
}

/**
 * The card pads its content by 16, and the margin of -14 gives the row back all but 2 of that on
 * each side.
 */
const styles = StyleSheet.create({
  content: { padding: 16, gap: 14 },
  card: {
    gap: 12,
    padding: 16,
    borderRadius: radius.l,
    borderWidth: StyleSheet.hairlineWidth,
  },
  /** The row has side padding of its own. */
  row: { marginHorizontal: -14 },
  bubble: { maxWidth: '88%', borderRadius: 14 },
});
