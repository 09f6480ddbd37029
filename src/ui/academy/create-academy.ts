import { once } from '@/lib/doubt';
import { refreshMe, useStore } from '@/lib/store';

export interface AcademyForm {
  name: string;
  handle: string;
  about: string;
  /** The owner's name in the academy's groups. */
  nickname: string;
}

async function ownAcademies() {
  await refreshMe();
  return useStore.getState().myAcademies.filter(({ role }) => role === 'owner');
}

/** Gives the new academy's id. */
export async function createAcademy(form: AcademyForm): Promise<string> {
  const { academy } = await once(
    'POST /academies',
    { body: form },
    {
      about: 'academy',
      before: async () => (await ownAcademies()).map(({ id }) => id),
      made: async (before) => {
        const found = (await ownAcademies()).find(({ id }) => !before.includes(id));
        return found ? { academy: found } : null;
      },
    },
  );
  await refreshMe().catch(() => undefined); // the academy is there all the same
  return academy.id;
}
