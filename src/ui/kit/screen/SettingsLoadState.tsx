import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { errText } from '@/lib/error-texts';
import { Failure } from '../lists/Failure';
import type { Loaded } from '../loading/use-load';
import { Waiting } from './Waiting';

/** Shown in place of a screen's content during its first load, or after that failed. */
export const SettingsLoadState = ({ error, retry }: { error?: string | null; retry: () => void }) =>
  error ? (
    <Failure title={t('groupSections.loadFailed')} reason={error} retry={retry} />
  ) : (
    <Waiting style={styles.waiting} />
  );

/** The same, for a result of `useLoad` that has no value yet. */
export const ScreenAwaited = ({
  loaded,
  retry,
}: {
  loaded: Loaded<unknown>;
  retry: () => void;
}) => (
  <SettingsLoadState
    error={loaded.kind === 'failed' ? errText(loaded.error) : null}
    retry={retry}
  />
);

const styles = StyleSheet.create({ waiting: { marginTop: 40 } });
