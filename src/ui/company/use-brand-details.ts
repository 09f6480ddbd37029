import { useCallback } from 'react';
import { fetchBrand } from '@/lib/brand-api';
import type { BrandDetailsRecord } from '@/lib/records';
import { useLoad } from '../kit';

interface BrandDetails {
  details?: BrandDetailsRecord;
  /** Of the last load, also while the details of an earlier one are shown. */
  error?: unknown;
  reload: () => void;
  /** Loads again, for whoever waits until what has changed is shown. */
  refresh: () => Promise<void>;
}

/** What a screen shows of a company, by its handle or its id. */
export function useBrandDetails(handleOrId: string): BrandDetails {
  const load = useLoad(handleOrId, () => fetchBrand(handleOrId), { untilDenied: true });
  const { loaded, reload, show } = load;
  const refresh = useCallback(
    () => fetchBrand(handleOrId).then(show, reload),
    [handleOrId, reload, show],
  );
  switch (loaded.kind) {
    case 'loading':
      return { reload, refresh };
    case 'failed':
      return { error: loaded.error, reload, refresh };
    case 'ready':
      return { details: loaded.value, error: loaded.failure, reload, refresh };
  }
}
