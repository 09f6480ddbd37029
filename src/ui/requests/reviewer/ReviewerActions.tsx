/*
 * Lays out the three decisions on an open request in a bar at the bottom. It keeps no state: the
 * parent says which decision is being sent and whether the request is held, and gets the presses
 * back. The buttons stand in a row or in a column, depending on the room that the text size
 * leaves.
 */
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { t } from '@/i18n';
import { Button } from '../../kit';
import { useInterfaceScale } from '../../kit/look/theme';
import { BottomBar } from '../thread/BottomBar';
import type { Decision } from './use-review';

/** From this width on, at normal text size, three buttons fit side by side. */
const WIDE = 390;

interface ReviewerActionsProps {
  /** The decision being sent; the other buttons are disabled meanwhile. */
  busy: Decision | null;
  /**
   * The request is on hold already: the hold button says so and can't be pressed again.
   */
  held: boolean;
  accept: () => void;
  hold: () => void;
  /**
   * Its button shows no progress, unlike the other two.
   */
  reject: () => void;
}

export function ReviewerActions({ busy, held, accept, hold, reject }: ReviewerActionsProps) {
  // Larger text needs more room: a window of 430 at a scale of 1.2 counts as about 358, so the
  // buttons are stacked, while at a scale of 1 they share a row.
  const isWide = useWindowDimensions().width / useInterfaceScale() >= WIDE;
  const isBusy = busy !== null;
  const share = isWide && styles.share;
  return (
    <BottomBar>
      <View style={[styles.buttons, isWide && styles.row]}>
        <Button
          title={t('privateRequests.accept')}
          loading={busy === 'accept'}
          disabled={isBusy}
          onPress={accept}
          style={share}
        />
        <Button
          kind="secondary"
          title={t(held ? 'privateRequests.heldTab' : 'privateRequests.hold')}
          loading={busy === 'hold'}
          disabled={isBusy || held}
          onPress={hold}
          style={share}
        />
        <Button
          kind="ghost"
          title={t('privateRequests.reject')}
          disabled={isBusy}
          onPress={reject}
          style={share}
        />
      </View>
    </BottomBar>
  );
}

const styles = StyleSheet.create({
  buttons: { gap: 6 },
  row: { flexDirection: 'row' },
  share: { flex: 1, minWidth: 0, paddingHorizontal: 6 },
});
