/*
 * Draws one request in the inbox: avatar, name, time, the parent's title and a one-line preview.
 * Pressing it opens the request, together with the list it was found in. A screen reader gets
 * these texts as a single label on the whole row.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { commaList, listTime } from '@/i18n/format';
import { localizeDisplayName } from '@/i18n/server';
import { openReviewerRequest } from '@/lib/private-requests/preview';
import type { PrivateRequestRecord } from '@/lib/records';
import { SAID } from '../../common/said';
import { columns, Press, Txt } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { CutText } from '../../kit/text/CutText';
import { lastText } from '../last-text';
import type { ReviewList } from '../look-up-review';
import { PrivateRequestAvatar } from '../PrivateRequestAvatar';

interface RequestRowProps {
  request: PrivateRequestRecord;
  /** The list that it is in. */
  tab: ReviewList;
}

/**
 * `memo` compares the props by identity, so a changed request must arrive as a new object; one
 * changed in place would leave the row as it was.
 */
export const RequestRow = memo(function RequestRow({ request, tab }: RequestRowProps) {
  const theme = useTheme();
  const name = localizeDisplayName(request.student.name || t('calls.user'));
  // The time of the last message, or of the request itself if it has no messages.
  const time = listTime(request.messages.at(-1)?.created_at ?? request.created_at);
  // Falls back to the note if the last text is missing or empty. Line breaks and runs of spaces
  // become one space, as only one line is shown: `Hi\n\n there ` turns into `Hi there`. If nothing
  // is left, the row leaves out its third line.
  const preview = (lastText(request) || request.note).trim().replace(/\s+/g, ' ');
  return (
    <Press
      id={`request-${request.id}`}
      haptic={false}
      dim={false}
      accessibilityLabel={commaList([name, request.parent_title, preview, time])}
      onPress={() => openReviewerRequest(request, tab)}
      style={[
        columns.text,
        styles.row,
        { backgroundColor: theme.surface, borderBottomColor: theme.line },
      ]}
    >
      <PrivateRequestAvatar name={name} uri={request.student.avatar} />
      <View {...SAID} style={styles.texts}>
        <View style={styles.firstLine}>
          <CutText w="bold" size={16} lines={1} cacheText={false} style={styles.name}>
            {name}
          </CutText>
          <Txt size={13} dim={2} numberOfLines={1}>
            {time}
          </Txt>
        </View>
        <CutText size={13} dim={2} lines={1}>
          {request.parent_title}
        </CutText>
        {preview ? (
          <CutText size={14.5} dim={2} lines={1} cacheText={false}>
            {preview}
          </CutText>
        ) : null}
      </View>
    </Press>
  );
});

/**
 * The name takes the free width and is cut, which keeps the time at the end of the line.
 * `baseline` lines up their different text sizes, 16 and 13.
 */
const styles = StyleSheet.create({
  row: {
    minHeight: 74,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 16,
    paddingVertical: 10,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  texts: { flex: 1, minWidth: 0, gap: 1 },
  firstLine: { flexDirection: 'row', alignItems: 'baseline', gap: 8 },
  name: { flex: 1, minWidth: 0 },
});
