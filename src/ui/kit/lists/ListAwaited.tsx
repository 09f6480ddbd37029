import { t } from '@/i18n';
import { errText } from '@/lib/error-texts';
import { Button } from '../buttons/Button';
import type { Loaded } from '../loading/use-load';
import { useTheme } from '../look/theme';
import { Waiting } from '../screen/Waiting';
import { Txt } from '../text/Txt';

interface ListAwaitedProps {
  loaded: Loaded<unknown>;
  retry: () => void;
}

/** In place of a short list within a sheet while it loads, or after that failed. */
export function ListAwaited({ loaded, retry }: ListAwaitedProps) {
  const theme = useTheme();
  if (loaded.kind !== 'failed') return <Waiting />;
  return (
    <>
      <Txt color={theme.danger} accessibilityLiveRegion="polite">
        {errText(loaded.error)}
      </Txt>
      <Button kind="secondary" small title={t('common.tryAgain')} onPress={retry} />
    </>
  );
}
