import { Component, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { Txt } from '../text/Txt';

interface RowGuardProps {
  /** What the row draws. Once that is something else, the row is drawn again. */
  of: unknown;
  children: ReactNode;
}

interface RowGuardState {
  of: unknown;
  hasFailed: boolean;
}

/** Around one row of a list: a record that can't be drawn costs this row, not the screen. */
export class RowGuard extends Component<RowGuardProps, RowGuardState> {
  override state: RowGuardState = { of: this.props.of, hasFailed: false };

  static getDerivedStateFromError = (): Partial<RowGuardState> => ({ hasFailed: true });

  static getDerivedStateFromProps = ({ of }: RowGuardProps, held: RowGuardState) =>
    of === held.of ? null : { of, hasFailed: false };

  override render(): ReactNode {
    if (!this.state.hasFailed) return this.props.children;
    return (
      <View style={styles.row}>
        <Txt size={13} dim={2} center>
          {t('common.error')}
        </Txt>
      </View>
    );
  }
}

const styles = StyleSheet.create({ row: { padding: 12 } });
