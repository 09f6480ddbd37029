import { t } from '@/i18n';
import { ApiError } from '@/lib/api-error';
import { errText } from '@/lib/error-texts';
import { Failure, SettingsLoadState } from '../kit';

interface BrandAwaitedProps {
  error: unknown;
  retry: () => void;
}

/** Shown in place of a company while it loads, or after that failed. */
export function BrandAwaited({ error, retry }: BrandAwaitedProps) {
  if (error instanceof ApiError && error.status === 404) {
    return <Failure title={t('brand.unavailable')} retry={retry} />;
  }
  return <SettingsLoadState error={error === undefined ? null : errText(error)} retry={retry} />;
}
