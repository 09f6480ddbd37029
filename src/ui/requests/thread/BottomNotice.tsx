import { ActivityIndicator } from 'react-native';
import { t } from '@/i18n';
import { Announced, Button } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { BottomBar } from './BottomBar';

export interface BottomNoticeProps {
  label: string;
  /** Something is running, and the notice will change by itself. */
  loading?: boolean;
  onRetry?: () => void;
}

/** Explains why there are no actions below a thread. */
export function BottomNotice({ label, loading, onRetry }: BottomNoticeProps) {
  const theme = useTheme();
  return (
    <BottomBar>
      {loading && <ActivityIndicator color={theme.accent} />}
      <Announced dim={2} center>
        {label}
      </Announced>
      {onRetry && <Button kind="secondary" title={t('common.tryAgain')} onPress={onRetry} />}
    </BottomBar>
  );
}
