import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { commaList } from '@/i18n/format';
import {
  Avatar,
  CutText,
  Facts,
  Icon,
  type IconName,
  ListTitle,
  Press,
  useLineHeight,
} from '../kit';
import { useInterfaceScale, useTheme } from '../kit/look/theme';

interface FoundRowProps {
  /** The result's id. It gives the initials their colour, and lets the focus return to the row. */
  id: string;
  name: string;
  avatar?: string | null;
  /** In front of the name. */
  icon?: IconName;
  isVerified?: boolean;
  facts: (string | false | null)[];
  about?: string;
  /** Replaces the arrow at the end. Screen readers say `endSaid` for it. */
  end?: ReactNode;
  endSaid?: string | false;
  onPress: () => void;
}

const NAME = 16;
/** From this text size on, a name gets a second line. */
const LARGE = 1.25;

/** A company, a community, an academy or a person. */
export function FoundRow(props: FoundRowProps) {
  const { id, name, avatar, icon, isVerified, facts, about, end, endSaid, onPress } = props;
  const theme = useTheme();
  const nameLines = useInterfaceScale() >= LARGE ? 2 : 1;
  const besideFirstLine = [styles.mark, { height: useLineHeight(NAME) }];
  const verified = !!isVerified && t('verify.verifiedAccountIndex');
  return (
    <Press
      id={`found-${id}`}
      haptic={false}
      accessibilityLabel={commaList([name, verified, ...facts, about, endSaid])}
      onPress={onPress}
      style={styles.row}
    >
      <Avatar uri={avatar} name={name} seed={id} size={48} />
      <View style={styles.texts}>
        <View style={styles.title}>
          {icon && (
            <View style={besideFirstLine}>
              <Icon name={icon} size={16} color={theme.ink3} />
            </View>
          )}
          <ListTitle w="bold" size={NAME} numberOfLines={nameLines} style={styles.name}>
            {name}
          </ListTitle>
          {isVerified && (
            <View style={besideFirstLine}>
              <Icon name="verified" size={16} color={theme.accent} />
            </View>
          )}
        </View>
        <Facts size={13} dim={2} of={facts} />
        {about ? (
          <CutText lines={1} size={13} dim={3}>
            {about}
          </CutText>
        ) : null}
      </View>
      {end ?? <Icon name="next" size={18} color={theme.ink3} />}
    </Press>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 68,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 16,
    paddingVertical: 9,
  },
  texts: { flex: 1, minWidth: 0 },
  title: { flexDirection: 'row', gap: 5 },
  mark: { justifyContent: 'center' },
  name: { flexShrink: 1, minWidth: 0 },
});
