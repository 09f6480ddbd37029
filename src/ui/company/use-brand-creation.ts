import { useRef, useState } from 'react';
import { t } from '@/i18n';
import { ApiError, isRefusal } from '@/lib/api-error';
import { createBrand, fetchBrand, saveBrandPhoto } from '@/lib/brand-api';
import { errText } from '@/lib/error-texts';
import { router } from '@/lib/navigation';
import { screenOf } from '@/lib/screens';
import { useChange } from '../kit';

export interface BrandForm {
  name: string;
  handle: string;
  about: string;
  photo: string | null;
}

const isTaken = (error: unknown) => error instanceof ApiError && error.code === 'handle_taken';

/**
 * Creates the company, and only once: what fails after that is tried again for the company that is there by then.
 */
export function useBrandCreation({ photo, ...words }: BrandForm) {
  const [id, setId] = useState<string | null>(null);
  const [fault, setFault] = useState<string | null>(null);
  const [isBusy, change] = useChange();
  /** The handle of a company that the server may have made, though its answer was lost. */
  const uncertain = useRef<string>(undefined);

  const create = async (): Promise<string> => {
    const { handle } = words;
    try {
      return await createBrand(words);
    } catch (error) {
      if (isTaken(error) && uncertain.current === handle) {
        const { brand, can_manage: isOwn } = await fetchBrand(handle);
        if (isOwn) return brand.id;
      }
      if (!isRefusal(error)) uncertain.current = handle;
      throw error;
    }
  };
  const save = () => {
    setFault(null);
    void change(
      async () => {
        const company = id ?? (await create());
        setId(company);
        if (photo !== null) await saveBrandPhoto(company, photo);
        return company;
      },
      {
        done: (company, stays) =>
          router.run((bound) => bound.replace(screenOf('brand/manage', company)), stays),
        failed: (error) => setFault(isTaken(error) ? t('brand.handleTaken') : errText(error)),
      },
    );
  };
  return { isCreated: id !== null, isBusy, fault, setFault, save };
}
