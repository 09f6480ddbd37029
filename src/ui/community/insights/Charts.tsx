/*
 * Draws the messages per day, the hours of activity and the kinds of content from one insights
 * record. Days and hours become upright bars in a BarChart, whose label reads out all the values
 * drawn, while the axis below is hidden from screen readers. The content types have lying bars of
 * their own, with the name and the count as text beside them. The formatting and the search for
 * the peak are left to the helpers in `figures`.
 */
import { StyleSheet, View } from 'react-native';
import { formatNumber, t } from '@/i18n';
import { commaList, labelled } from '@/i18n/format';
import { LRM } from '@/i18n/text';
import type { InsightsRecord } from '@/lib/records';
import { LeftToRight, Txt } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { BarChart } from './BarChart';
import { Card } from './Card';
import { contentTypes, dayName, hourLabel, peakHour } from './figures';

/** With more days, the bars would be too thin. */
const DAYS_DRAWN = 31;

export const Charts = ({ insights }: { insights: InsightsRecord }) => (
  <>
    <Days series={insights.series} />
    <Hours hours={insights.hours} />
    <ContentTypes messages={insights.messages} />
  </>
);

/**
 * Draws the end of the series: of 90 days, the last 31.
 */
function Days({ series }: Pick<InsightsRecord, 'series'>) {
  const title = t('chat.insights.messagesPerDayId');
  // The scale still comes from the whole series. If the busiest of 90 days had 200 messages and
  // isn't drawn, a day with 100 gets half the height, 52 of 104. For an empty series the maximum
  // is -Infinity, which BarChart raises to 1, and the axis gets two empty labels.
  const drawn = series.slice(-DAYS_DRAWN);
  const said = drawn.map(({ date, messages }) => labelled(dayName(date), formatNumber(messages)));
  return (
    <Card title={title}>
      <BarChart
        counts={drawn.map(({ messages }) => messages)}
        most={Math.max(...series.map(({ messages }) => messages))}
        height={104}
        label={labelled(title, commaList(said))}
      />
      <Axis
        labels={[drawn[0], drawn.at(-1)].map((day) => (day ? dayName(day.date, 'short') : ''))}
      />
    </Card>
  );
}

/**
 * The index in `hours` is the hour of the day, so the peak serves as the hour in the text and as
 * the index of the golden bar. If it is null, the text says that there is too little activity, and
 * no bar is golden.
 */
function Hours({ hours }: Pick<InsightsRecord, 'hours'>) {
  const title = t('chat.insights.peakTimesId');
  const peak = peakHour(hours);
  const said = hours.map((count, hour) => labelled(hourLabel(hour), formatNumber(count)));
  return (
    <Card title={title}>
      <Txt size={13.5} dim={2}>
        {peak === null
          ? t('chat.insights.notEnoughActivityYetId')
          : t('chat.insights.peakTimePostAtThisTimeToId', { arg1: hourLabel(peak) })}
      </Txt>
      <BarChart
        counts={hours}
        most={Math.max(...hours)}
        height={66}
        best={peak}
        label={labelled(title, commaList(said))}
      />
      <Axis
        labels={[
          t('chat.insights.midnightId'),
          t('chat.insights.6AmId'),
          t('chat.insights.noonId'),
          t('chat.insights.6PmId'),
          t('chat.insights.11PmId'),
        ]}
      />
    </Card>
  );
}

/** The labels below a chart. Hidden from screen readers: the chart's label says everything. */
const Axis = ({ labels }: { labels: string[] }) => (
  <LeftToRight style={styles.axis}>
    {labels.map((label, index) => (
      <Txt key={index} size={11.5} dim={3} aria-hidden>
        {label}
      </Txt>
    ))}
  </LeftToRight>
);

/**
 * Turns each share into the width of a bar: 30 of 120 messages are 0.25, so 25%. The share is
 * capped at 1, since a count above the total would otherwise give a bar wider than its track.
 */
function ContentTypes({ messages }: Pick<InsightsRecord, 'messages'>) {
  const theme = useTheme();
  const types = contentTypes(messages);
  // Without any kinds the whole card is left out. This has to come after `useTheme`, as hooks must
  // run on every render.
  if (types.length === 0) return null;
  return (
    <Card title={t('chat.insights.contentTypeId')}>
      {types.map(({ kind, label, count, share }) => (
        <View key={kind} style={styles.type}>
          <Txt size={13.5} style={styles.label}>
            {label}
          </Txt>
          <View style={[styles.track, { backgroundColor: theme.surface2 }]}>
            <View
              style={[
                styles.fill,
                { backgroundColor: theme.accent, width: `${Math.min(1, share) * 100}%` },
              ]}
            />
          </View>
          <Txt w="bold" size={13.5} style={styles.count}>
            {LRM + formatNumber(count)}
          </Txt>
        </View>
      ))}
    </Card>
  );
}

/**
 * The names have a fixed share of the line, so the tracks start at the same place. The least width
 * of the counts keeps the ends of the tracks in line while the numbers are short.
 */
const styles = StyleSheet.create({
  axis: { flexDirection: 'row', justifyContent: 'space-between', gap: 4 },
  type: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  label: { width: '30%' },
  track: { flex: 1, height: 8, borderRadius: 4, overflow: 'hidden' },
  fill: { height: 8, borderRadius: 4 },
  count: { minWidth: 36 },
});
