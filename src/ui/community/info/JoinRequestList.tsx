/*
 * Lists the people waiting to join, with their note, their answers and two buttons to approve or
 * reject. The list owns no decision state: a press goes up through onDecide to decide, and the
 * deciding collection that comes back in closes the row. Because a row is folded away and not
 * removed from requests, it can open again as soon as its id leaves deciding.
 */
import { StyleSheet, View } from 'react-native';
import { formatNumber, t } from '@/i18n';
import { labelled } from '@/i18n/format';
import { localizeDisplayName } from '@/i18n/server';
import { isolateLtr } from '@/i18n/text';
import type { JoinRequestRecord } from '@/lib/records';
import { Avatar, Button, GrowIn, RowGuard, Section, Txt, usePortions } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import type { JoinRequests } from './use-join-requests';

interface JoinRequestListProps extends Pick<JoinRequests, 'requests' | 'deciding' | 'decide'> {
  /** Shows for each person whether they are registered for the course. */
  isCourse: boolean;
}

/** Requests to join. A decided one disappears at once, and comes back if the decision fails. */
export function JoinRequestList({ requests, deciding, decide, isCourse }: JoinRequestListProps) {
  // Portions are cut from the full requests, including those being decided, so a decision doesn't
  // shift other people in or out of the visible part. The more element follows the rows inside the
  // section.
  const [shown, more] = usePortions(requests, 20);
  // Counts only undecided requests, over all portions. With 5 requests and 2 ids in deciding the
  // title says 3, while the two decided rows are still mounted but closed. At 0 the whole section
  // folds away.
  const left = requests.filter(({ id }) => !deciding.has(id)).length;
  return (
    <GrowIn isOpen={left > 0}>
      <Section title={t('chat.info.joinRequestsId', { length: formatNumber(left) })}>
        {shown.map((request) => (
          <GrowIn key={request.id} isOpen={!deciding.has(request.id)}>
            <RowGuard of={request}>
              <JoinRequest
                request={request}
                isCourse={isCourse}
                onDecide={(approve) => decide(request, approve)}
              />
            </RowGuard>
          </GrowIn>
        ))}
        {more}
      </Section>
    </GrowIn>
  );
}

interface JoinRequestProps {
  request: JoinRequestRecord;
  isCourse: boolean;
  /**
   * True approves the request, false rejects it.
   */
  onDecide: (approve: boolean) => void;
}

function JoinRequest({ request, isCourse, onDecide }: JoinRequestProps) {
  const theme = useTheme();
  // The field registered may be absent, so the course line is drawn only for a real boolean: false
  // gives the warning text, while an unknown state gives no line. Answers are keyed by index and
  // question, since a question alone might occur twice.
  const { id, username, avatar, note, answers, registered } = request;
  const name = localizeDisplayName(request.name);
  // Gives a button its short visible title and a spoken label that also contains the person's
  // name; otherwise the buttons of every row would sound alike to a screen reader.
  const decision = (title: string) => ({ title, accessibilityLabel: labelled(title, name) });
  return (
    <View style={styles.request}>
      <Avatar uri={avatar} name={name} seed={id} size={44} />
      <View style={styles.texts}>
        <View>
          <Txt w="bold" numberOfLines={2}>
            {name}
          </Txt>
          {username ? (
            <Txt size={13} dim={3}>
              {isolateLtr(`@${username}`)}
            </Txt>
          ) : null}
        </View>
        {isCourse && typeof registered === 'boolean' && (
          <Txt size={13} color={registered ? theme.accent : theme.warn}>
            {t(
              registered ? 'chat.info.registeredInCourse' : 'chat.info.emailNotRegisteredInCourse',
            )}
          </Txt>
        )}
        {note ? <Txt textFlow="content">{note}</Txt> : null}
        {answers?.map(({ q, a }, index) => (
          <View key={`${index} ${q}`}>
            <Txt size={12.5} dim={3} textFlow="content">
              {q}
            </Txt>
            <Txt textFlow="content">{a}</Txt>
          </View>
        ))}
        <View style={styles.buttons}>
          <Button small {...decision(t('admin.approveVerify'))} onPress={() => onDecide(true)} />
          <Button
            small
            kind="secondary"
            {...decision(t('admin.rejectVerify'))}
            onPress={() => onDecide(false)}
          />
        </View>
      </View>
    </View>
  );
}

/**
 * With flex 1 and minWidth 0 the text column takes the space beside the avatar and wraps long
 * notes inside it. The buttons may wrap too, for languages with longer words.
 */
const styles = StyleSheet.create({
  request: { flexDirection: 'row', gap: 12, paddingHorizontal: 16, paddingVertical: 12 },
  texts: { flex: 1, minWidth: 0, gap: 6 },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, marginTop: 4 },
});
