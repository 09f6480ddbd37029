import { Component, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { Txt } from '../text/Txt';

interface RowGuardProps {
  /** What the row renders. When it changes, a failed row is tried again. */
  of: unknown;
  children: ReactNode;
}

interface RowGuardState {
  of: unknown;
  hasFailed: boolean;
}

/** An error boundary for one row of a list: a record that can't be rendered costs this row only. */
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
