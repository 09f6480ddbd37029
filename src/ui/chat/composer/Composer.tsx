import { memo, type ReactElement, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { openChatMute } from '@/lib/mute-target';
import type { MessageRecord } from '@/lib/records';
import { Glass, Icon, Press, Txt } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { barFor, type WritingRights } from './rules';
import { WritingBar } from './WritingBar';

export interface ComposerProps extends WritingRights {
  chatId: string;
  muted: boolean;
  pollsOff: boolean;
  /** Seconds between two messages; 0 without slow mode. */
  slow: number;
  /** The user's saved messages. */
  plain: boolean;
  /** Who reads private messages. */
  privateTo: 'staff' | 'coaches';
  /** The user may choose to write to the team alone. */
  privateToggle: boolean;
  /** Opens the sheet that promotes another community. */
  onPromo?: () => void;
  /** At most one of the two is set. */
  reply: MessageRecord | null;
  editing: MessageRecord | null;
  /** Ends the reply or edit. Must be a stable function, or the composer renders again. */
  onClear: () => void;
  bottomInset: number;
  /** Replaces the bar once the chat is closed. */
  closedBar?: ReactElement;
}

/** The bar below the timeline, through which the user writes. */
export const Composer = memo(function Composer(props: ComposerProps) {
  const theme = useTheme();
  const bar = barFor(props);
  const { chatId, muted, bottomInset } = props;
  if (bar.kind === 'notifications') {
    return (
      <StillBar bottomInset={bottomInset}>
        <Press onPress={() => openChatMute(chatId)} style={styles.line}>
          <Icon name={muted ? 'bellOff' : 'bell'} color={theme.accent} />
          <Txt w="bold" color={theme.accent} style={styles.text}>
            {t('settings.notificationsSettings')}
          </Txt>
        </Press>
      </StillBar>
    );
  }
  const notice =
    props.closedBar ??
    (bar.kind === 'blocked' ? (
      <StillBar bottomInset={bottomInset}>
        <View style={styles.line}>
          <Txt dim={2} center style={styles.text}>
            {bar.why}
          </Txt>
        </View>
      </StillBar>
    ) : null);
  return <WritingBar {...props} notice={notice} />;
});

/** A bar in place of the text field. */
function StillBar({ bottomInset, children }: { bottomInset: number; children: ReactNode }) {
  return (
    <View style={[styles.place, { paddingBottom: bottomInset + 8 }]}>
      <Glass radius={24} clip>
        {children}
      </Glass>
    </View>
  );
}

const styles = StyleSheet.create({
  place: { paddingHorizontal: 8 },
  line: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    paddingHorizontal: 16,
    paddingVertical: 8,
  },
  text: { flexShrink: 1 },
});
