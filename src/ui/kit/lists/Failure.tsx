import { useEffect } from 'react';
import { t } from '@/i18n';
import { announce } from '@/platform/announce';
import { Button } from '../buttons/Button';
import { Empty } from './Empty';

export interface FailureProps {
  /** What couldn't be had. */
  title?: string;
  /** Why, in the words of `errText`. */
  reason?: string;
  retry: () => void;
  /** It is being tried again. */
  isTrying?: boolean;
}

/** Stands where something couldn't be loaded. The request to try again is the button's, and isn't said twice. */
export function Failure({ title, reason, retry, isTrying }: FailureProps) {
  const cause = reason === t('api.somethingWentWrongTryAgain') ? undefined : reason;
  const heading = title ?? cause ?? t('common.error');
  useEffect(() => announce(heading), [heading]);
  return (
    <Empty
      icon="alert"
      title={heading}
      sub={title === undefined ? undefined : cause}
      action={
        <Button
          small
          kind="secondary"
          title={t('common.tryAgain')}
          loading={isTrying}
          onPress={retry}
        />
      }
    />
  );
}
