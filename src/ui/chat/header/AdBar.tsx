/*
 * Draws one advertisement as a row that opens the advertised group, next to a separate button that
 * closes it. Whether it is open follows from the screen's room, the reader's own dismissal and the
 * caller's withdrawal; GrowIn is told the result instead of the row being dropped. The layout
 * measures the row, and an effect passes that height up while the bar is open.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { joinFacts, people } from '@/i18n/format';
import { mediaUrl } from '@/lib/media';
import type { AdRecord } from '@/lib/records';
import { openScreen } from '../../common/open-screen';
import { Avatar, CutText, GrowIn, Icon, Pill, Press, Txt } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { useIsCramped } from '../use-is-cramped';

interface AdBarProps {
  ad: AdRecord;
  isStill: boolean;
  isWithdrawn: boolean;
  /** Receives the bar's height; 0 once it is closed. */
  onHeight?: (height: number) => void;
  /** Called after a press in the bar has closed it. */
  onGone: () => void;
}

/** A paid advertisement for another community. */
export function AdBar({ ad, isStill, isWithdrawn, onHeight, onGone }: AdBarProps) {
  const theme = useTheme();
  const [isDismissed, setDismissed] = useState(false);
  // Only the dismissal is state here, and it lasts as long as the component is mounted. A bar
  // closed by a cramped screen opens again when the room returns.
  const isOpen = !useIsCramped() && !isDismissed && !isWithdrawn;
  const [height, setHeight] = useState(0);
  // The cleanup runs before each new report as well as on unmount, so growth from 56 to 72 reaches
  // the caller as 0 and then 72. A callback with a new identity at each render would repeat that
  // pair, so pass a stable one.
  useEffect(() => {
    onHeight?.(isOpen ? height : 0);
    return () => onHeight?.(0);
  }, [height, isOpen, onHeight]);

  const { title, body, target } = ad;
  const { member_count: count, format } = target;
  // A count of 0 is still passed on, while a missing one becomes false. The result is shown only
  // when the advertisement has no body text.
  const about = joinFacts([target.title, count != null && people(count, format)]);
  return (
    <GrowIn isStill={isStill} isOpen={isOpen}>
      <View
        onLayout={({ nativeEvent: { layout } }) => setHeight(Math.round(layout.height))}
        style={[styles.bar, { backgroundColor: theme.surface, borderBottomColor: theme.line }]}
      >
        <Press haptic={false} onPress={() => openScreen('group', target.id)} style={styles.card}>
          <Avatar
            uri={target.avatar_key ? mediaUrl(target.avatar_key) : null}
            name={target.title}
            seed={target.id}
            size={40}
          />
          <View style={styles.texts}>
            <View style={styles.line}>
              <View style={[styles.tag, { backgroundColor: theme.gold }]}>
                <Txt w="bold" size={10} color="#3A2C00">
                  {t('admin.chat.adId')}
                </Txt>
              </View>
              <CutText w="bold" size={14} lines={1} textFlow="content" style={styles.title}>
                {title}
              </CutText>
            </View>
            <CutText size={12.5} dim={2} lines={1} textFlow={body ? 'content' : undefined}>
              {body || about}
            </CutText>
          </View>
          <Pill text={t('explore.openExplore')} />
        </Press>
        <Press
          haptic={false}
          hitSlop={10}
          accessibilityLabel={t('private.supportCloseShort')}
          onPress={() => {
            // This press alone calls onGone; closing by withdrawal or a cramped screen doesn't.
            setDismissed(true);
            onGone();
          }}
          style={styles.close}
        >
          <Icon name="close" size={18} color={theme.ink2} />
        </Press>
      </View>
    </GrowIn>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    borderBottomWidth: StyleSheet.hairlineWidth,
    paddingEnd: 8,
  },
  card: {
    flex: 1,
    minWidth: 0,
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingStart: 14,
    paddingVertical: 8,
  },
  texts: { flex: 1, minWidth: 0 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  tag: { borderRadius: 5, paddingHorizontal: 6 },
  title: { flexShrink: 1, minWidth: 0 },
  close: { width: 36, height: 44, alignItems: 'center', justifyContent: 'center' },
});
