import { useCallback } from 'react';
import { fetchBrand } from '@/lib/brand-api';
import type { BrandDetailsRecord } from '@/lib/records';
import { useLoad } from '../kit';

interface BrandDetails {
  details?: BrandDetailsRecord;
  /** The error of the last load, also while earlier details are shown. */
  error?: unknown;
  reload: () => void;
  /** Loads again, and resolves when the new details are shown. */
  refresh: () => Promise<void>;
}

/** Loads a company by its handle or its id. */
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
