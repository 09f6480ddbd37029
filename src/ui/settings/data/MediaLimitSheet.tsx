/*
 * Lets the user pick how much viewed media the device keeps, and formats such limits as text. The
 * sheet doesn't store the choice itself: it applies the limit, then reports the outcome to its
 * parent, which owns both `open` and `limit`. So the marked option changes once the parent passes
 * a new `limit`.
 */
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { fileSize } from '@/i18n/format';
import { MEDIA_CACHE_LIMITS, setViewedMediaLimit } from '@/lib/media-cache';
import { toast } from '@/lib/toast';
import { RowChoice, Sheet, Txt, useChange } from '../../kit';

/**
 * Bytes in a megabyte, counted as 1024 × 1024. A limit of 200 becomes 209,715,200 bytes before it
 * is formatted.
 */
const MB = 1_048_576;

/** The limit, in megabytes, as a text. 0 keeps nothing. */
export const limitText = (limit: number): string =>
  limit === 0 ? t('media.cacheOff') : fileSize(limit * MB);

interface MediaLimitSheetProps {
  open: boolean;
  limit: number;
  onClose: () => void;
  /** `size`: the bytes that are still stored. */
  onLimit: (limit: number, size: number) => void;
  /**
   * Tells the parent that the change failed, so that it can read again which limit holds. The
   * message to the user is shown here.
   */
  onFailure: () => void;
}

/** Chooses how much viewed media the device keeps. */
export function MediaLimitSheet(props: MediaLimitSheetProps) {
  const { open, limit, onClose, onLimit, onFailure } = props;
  // The progress flag is left out because nothing here shows it.
  const [, change] = useChange();
  const choose = (next: number) =>
    void change(() => setViewedMediaLimit(next), {
      // Passes on both the limit just chosen and the size that `setViewedMediaLimit` resolved to,
      // so the parent needn't measure again.
      done: (size) => onLimit(next, size),
      failed: () => {
        onFailure();
        toast(t('settings.couldntDeleteSomeFilesData'), 'err');
      },
    });
  return (
    <Sheet open={open} onClose={onClose} accessibilityLabel={t('media.cacheLimit')}>
      <Txt w="bold" size={19} accessibilityRole="header" style={styles.title}>
        {t('media.cacheLimit')}
      </Txt>
      <RowChoice
        actsAtOnce
        label={t('media.cacheLimit')}
        options={MEDIA_CACHE_LIMITS.map((value) => ({ value, title: limitText(value) }))}
        value={limit}
        onChange={choose}
      />
    </Sheet>
  );
}

const styles = StyleSheet.create({ title: { marginHorizontal: 16, marginVertical: 6 } });
