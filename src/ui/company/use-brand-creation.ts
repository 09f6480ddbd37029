/*
 * Creates a company, adds its photo if there is one, and then opens its management screen. The new
 * id is kept in state between attempts, which lets a repeated save skip the step that has already
 * succeeded.
 */
import { useState } from 'react';
import { t } from '@/i18n';
import { ApiError } from '@/lib/api-error';
import { createBrand, saveBrandPhoto } from '@/lib/brand-api';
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

/** Creates the company once. Saving again after a later failure continues with that company. */
export function useBrandCreation({ photo, ...words }: BrandForm) {
  const [id, setId] = useState<string | null>(null);
  const [fault, setFault] = useState<string | null>(null);
  const [isBusy, change] = useChange();

  const save = () => {
    setFault(null);
    void change(
      async () => {
        const company = id ?? (await createBrand(words));
        // Must come before the photo is sent: if that fails, the next save finds the id and does
        // not call createBrand again.
        setId(company);
        if (photo !== null) await saveBrandPhoto(company, photo);
        return company;
      },
      {
        // Replaces the form, so going back does not lead to it again.
        done: (company, stays) =>
          router.run((bound) => bound.replace(screenOf('brand/manage', company)), stays),
        failed: (error) => setFault(isTaken(error) ? t('brand.handleTaken') : errText(error)),
      },
    );
  };
  return { isCreated: id !== null, isBusy, fault, setFault, save };
}
