import { isValidElement, type ReactNode } from 'react';
import { type AccessibilityState, StyleSheet, View } from 'react-native';
import { Press, type PressProps } from '../buttons/Press';
import { type Part, partsOf } from '../children';
import { underWhite } from '../look/fills';
import { Icon } from '../look/Icon';
import type { IconName } from '../look/Pictogram';
import { radius, useTheme } from '../look/theme';
import { Txt } from '../text/Txt';

export interface RowProps {
  icon?: IconName;
  title: string;
  sub?: string;
  onPress?: PressProps['onPress'];
  danger?: boolean;
  /** At the end of the row. A switch here is toggled by a tap anywhere on the row. */
  right?: ReactNode;
  chevron?: boolean;
  /** Puts the icon, in white, on a tile of this colour. */
  tint?: string;
  /** A short text at the end: the current choice. */
  value?: string;
  accessibilityState?: AccessibilityState;
  testID?: string;
}

interface SwitchLike {
  value: boolean;
  onValueChange: (value: boolean) => unknown;
  disabled?: boolean;
}

function asSwitch(node: ReactNode): SwitchLike | undefined {
  if (!isValidElement<Partial<SwitchLike>>(node)) return undefined;
  const { value, onValueChange, disabled } = node.props;
  return typeof value === 'boolean' && onValueChange
    ? { value, onValueChange, disabled }
    : undefined;
}

export function Row({
  icon,
  title,
  sub,
  onPress,
  danger,
  right,
  chevron = true,
  tint,
  value,
  accessibilityState,
  testID,
}: RowProps) {
  const theme = useTheme();
  const toggle = onPress ? undefined : asSwitch(right);
  const ink = danger ? theme.danger : theme.ink;
  const hasRight = right !== undefined && right !== null && right !== false;

  const act = toggle ? () => void toggle.onValueChange(!toggle.value) : onPress;

  const content = (
    <>
      {icon && tint ? (
        <View style={[styles.tile, { backgroundColor: underWhite(theme, tint) }]}>
          <Icon name={icon} size={19} color="#fff" width={2} />
        </View>
      ) : icon ? (
        <Icon name={icon} color={danger ? theme.danger : theme.ink2} />
      ) : null}
      <View style={styles.texts}>
        <Txt size={16} color={ink}>
          {title}
        </Txt>
        {sub ? (
          <Txt size={13} dim={3}>
            {sub}
          </Txt>
        ) : null}
      </View>
      {value ? (
        <Txt size={14.5} color={theme.accent} style={styles.value}>
          {value}
        </Txt>
      ) : null}
      {toggle ? <View {...still}>{right}</View> : right}
      {onPress && chevron && !hasRight && !value ? (
        <Icon name="next" size={18} color={theme.ink3} />
      ) : null}
    </>
  );
  const style = [styles.row, { backgroundColor: theme.surface }];
  if (!act) {
    return (
      <View testID={testID} style={style}>
        {content}
      </View>
    );
  }
  return (
    <Press
      testID={testID}
      onPress={act}
      disabled={toggle?.disabled}
      dim={false}
      accessibilityRole={toggle ? 'switch' : 'button'}
      accessibilityState={toggle ? { checked: toggle.value } : accessibilityState}
      style={style}
    >
      {content}
    </Press>
  );
}

interface SectionProps {
  title?: string;
  /** Set if no row begins with an icon or a picture, and the rows are components of their own. */
  ofWords?: boolean;
  children?: ReactNode;
}

/** Rows that belong together, with lines between them. Renders nothing without rows. */
export function Section({ title, ofWords, children }: SectionProps) {
  const theme = useTheme();
  const rows = partsOf(children);
  if (rows.length === 0) return null;
  return (
    <View style={styles.section}>
      {title ? (
        <Txt w="bold" size={13} dim={3} style={styles.heading} accessibilityRole="header">
          {title}
        </Txt>
      ) : null}
      <View style={[styles.block, { borderColor: theme.line, backgroundColor: theme.surface }]}>
        <Lines rows={rows} ofWords={ofWords} />
      </View>
    </View>
  );
}

/** Like a `Section` without a title, as a card with margins. */
export function RowCard({ children }: { children?: ReactNode }) {
  const theme = useTheme();
  const rows = partsOf(children);
  if (rows.length === 0) return null;
  return (
    <View style={[styles.card, { backgroundColor: theme.surface }]}>
      <Lines rows={rows} />
    </View>
  );
}

/** Whether a row has no icon. The line above a row begins where its words do. */
const isWordsAlone = (part: ReactNode): boolean =>
  isValidElement<Partial<RowProps>>(part) && !!part.props.title && !part.props.icon;

export function Lines({ rows, ofWords }: { rows: Part[]; ofWords?: boolean }) {
  const theme = useTheme();
  return rows.map(({ key, part }, index) => (
    <View key={key}>
      {index > 0 && (
        <View
          style={[
            styles.separator,
            { backgroundColor: theme.line },
            (ofWords || isWordsAlone(part)) && styles.fromWords,
          ]}
        />
      )}
      {part}
    </View>
  ));
}

/** Explains the section above it. */
export function Hint({ children }: { children?: ReactNode }) {
  return (
    <Txt size={12.5} dim={3} style={styles.hint}>
      {children}
    </Txt>
  );
}

/** The row itself acts as the switch, for fingers, keys and screen readers. */
const still = { 'aria-hidden': true, inert: true, style: { pointerEvents: 'none' } } as const;

const styles = StyleSheet.create({
  row: {
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingHorizontal: 16,
    paddingVertical: 8,
  },
  tile: { width: 32, height: 32, borderRadius: 9, alignItems: 'center', justifyContent: 'center' },
  texts: { flex: 1, minWidth: 0 },
  value: { maxWidth: '38%', flexShrink: 1, textAlign: 'right' },
  section: { marginTop: 18 },
  heading: { marginHorizontal: 18, marginBottom: 6 },
  block: { borderTopWidth: StyleSheet.hairlineWidth, borderBottomWidth: StyleSheet.hairlineWidth },
  card: { marginTop: 12, marginHorizontal: 12, borderRadius: radius.l, overflow: 'hidden' },
  separator: { height: StyleSheet.hairlineWidth, marginStart: 52 },
  fromWords: { marginStart: 16 },
  hint: { marginHorizontal: 18, marginTop: 6 },
});
