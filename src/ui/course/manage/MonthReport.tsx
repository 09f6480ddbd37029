/*
 * Turns the month's report into sentences about students, storage and prices, with a button to the
 * wallet. The figures are shown as the report gives them, except the charge for extra students,
 * which `studentsLine` works out. Two units meet here: the price for a student is in dollars,
 * while the storage amounts are in micros and need the `unit` option of `formatUsd`.
 */
import { formatNumber, t } from '@/i18n';
import { countLabel } from '@/i18n/format';
import { dollars, formatUsd } from '@/lib/currency';
import { router } from '@/lib/navigation';
import type { CourseReportRecord } from '@/lib/records';
import { Button, Txt } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { Box } from './Box';
import { gbText } from './qualities';

/** How many students have watched, and how many of them are charged. */
function studentsLine({ viewers, free_viewers, viewer_price_usd }: CourseReportRecord): string {
  // Kept at 0 or above: 30 viewers with 50 free give 0, not -20. With 60 viewers and 50 free, 10
  // are extra, and at a price of 0.5 they cost 5 dollars.
  const extra = Math.max(0, viewers - free_viewers);
  // `arg1` and `arg3` are translated phrases set into a longer text. `arg3` is empty if nobody is
  // charged.
  return t('course.manage.firstFreeId', {
    arg1:
      viewers === 0
        ? t('course.manage.noStudentsHaveWatchedTheCourseYetId')
        : t('course.manage.studentsWatched', { students: countLabel(viewers, 'student') }),
    free_viewers: formatNumber(free_viewers),
    arg3:
      extra > 0
        ? t('course.manage.extraId', {
            extraViewers: formatNumber(extra),
            arg2: formatUsd(dollars(extra * viewer_price_usd)),
          })
        : '',
  });
}

/** How much the course was used this month, and the cost. */
export function MonthReport({ report }: { report: CourseReportRecord }) {
  const theme = useTheme();
  // The storage cost below is left out only if `monthly_micro` is exactly 0, while the line with
  // the prices is shown in any case.
  const { storage, viewer_price_usd: price, free_viewers: free } = report;
  return (
    <Box title={t('course.manage.thisMonthId')}>
      <Txt>{studentsLine(report)}</Txt>
      <Txt>
        {t('course.manage.courseVideosTotalStorageOfFreeId', {
          arg2: gbText(storage.used),
          arg3: gbText(storage.free),
        })}
      </Txt>
      {storage.monthly_micro !== 0 && (
        <Txt color={theme.warn}>
          {t('course.manage.estimatedStorageCostPerMonthId', {
            arg1: formatUsd(storage.monthly_micro, { unit: 'micros' }),
          })}
        </Txt>
      )}
      <Txt size={13} dim={2}>
        {t('course.manage.pricingPerGbPerMonthAboveTheId', {
          arg1: formatUsd(storage.price_micro, { unit: 'micros' }),
          arg2: formatUsd(price),
          free_viewers: formatNumber(free),
        })}
      </Txt>
      <Button
        small
        kind="secondary"
        title={t('settings.walletSettings')}
        onPress={() => router.push('/wallet')}
      />
    </Box>
  );
}
