import { useEffect } from 'react';
import { t } from '@/i18n';
import { announce } from '@/platform/announce';
import { Button } from '../buttons/Button';
import { Empty } from './Empty';

export interface FailureProps {
  /** What couldn't be loaded. */
  title?: string;
  /** The reason, as given by `errText`. */
  reason?: string;
  retry: () => void;
  /** A retry is under way. */
  isTrying?: boolean;
}

/** Shown where loading failed. Leaves out a reason that only says "try again": the button does. */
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
