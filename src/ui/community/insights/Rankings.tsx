/*
 * Lists the most active members, the messages with the most reactions and a summary of the course,
 * each in a card that is left out if there is nothing for it. The order is taken from the record
 * as it stands, and nothing is sorted here. Pressing a message opens the chat at its `seq`, and
 * the link in the course's card leads to the page for managing it.
 */
import { StyleSheet, View } from 'react-native';
import { formatNumber, t } from '@/i18n';
import { countLabel } from '@/i18n/format';
import { localizeDisplayName } from '@/i18n/server';
import { openChatScreen, router } from '@/lib/navigation';
import type { InsightsRecord } from '@/lib/records';
import { screenOf } from '@/lib/screens';
import { Facts, legible, Press, Txt } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { CutText } from '../../kit/text/CutText';
import { Card } from './Card';
import { courseLine, messageTitle } from './figures';

/**
 * How many places are golden. The index starts at 0, so places 1 to 3 are golden and the fourth
 * has the dimmer colour.
 */
const MEDALS = 3;

/** The most active members, the top messages, and how the course was watched. */
export function Rankings({ id, insights }: { id: string; insights: InsightsRecord }) {
  const theme = useTheme();
  // The gold is used for text here, not for an area, so it is fitted to the card's background.
  const gold = legible(theme.gold, theme.surface);
  // The place of a sender is its index plus 1, so a list in another order would show wrong places.
  // `course` may be missing, and its card then is too.
  const { top_senders: senders, top_messages: messages, course } = insights;
  return (
    <>
      {senders.length > 0 && (
        <Card title={t('chat.insights.mostActiveMembersId')}>
          {senders.map((sender, index) => (
            <View key={sender.id} style={styles.line}>
              <Txt w="bold" color={index < MEDALS ? gold : theme.ink3} style={styles.place}>
                {formatNumber(index + 1)}
              </Txt>
              <CutText lines={1} style={styles.name}>
                {localizeDisplayName(sender.name)}
              </CutText>
              <Txt size={13} dim={2}>
                {countLabel(sender.messages, 'message')}
              </Txt>
            </View>
          ))}
        </Card>
      )}
      {messages.length > 0 && (
        <Card title={t('chat.insights.mostReactedToMessagesId')}>
          {messages.map((message) => (
            <Press
              key={message.seq}
              onPress={() => openChatScreen(id, message.seq)}
              style={styles.message}
            >
              <CutText lines={2}>{messageTitle(message)}</CutText>
              <Facts
                size={12.5}
                dim={2}
                of={[
                  message.sender && localizeDisplayName(message.sender),
                  countLabel(message.reactions, 'reaction'),
                ]}
              />
            </Press>
          ))}
        </Card>
      )}
      {course && (
        <Card
          icon="grad"
          title={t('academy.manage.courseId')}
          action={
            <Press
              accessibilityRole="link"
              hitSlop={10}
              onPress={() => router.push(screenOf('course/manage', id))}
            >
              <Txt w="bold" size={13.5} color={theme.accent}>
                {t('chat.insights.fullReportId')}
              </Txt>
            </Press>
          }
        >
          <Txt size={13.5} dim={2}>
            {courseLine(course)}
          </Txt>
        </Card>
      )}
    </>
  );
}

/**
 * `minWidth: 0` lets a long name shrink and be cut, so the count beside it keeps its room. The
 * least width of the place keeps the names in line as long as the numbers are narrow.
 */
const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  place: { minWidth: 18 },
  name: { flex: 1, minWidth: 0 },
  message: { minHeight: 48, justifyContent: 'center', paddingVertical: 4 },
});
