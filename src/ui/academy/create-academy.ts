import { addition, sameText } from '@/lib/deeds';
import { isDoneBefore, once } from '@/lib/doubt';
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

/** Returns the new academy's id. */
export async function createAcademy(form: AcademyForm): Promise<string> {
  const answer = await once(
    'POST /academies',
    { body: form },
    addition(
      'academy',
      ownAcademies,
      (academy, { body }) =>
        academy.handle === body.handle &&
        sameText(academy.name, body.name) &&
        (body.nickname.trim() === '' || sameText(academy.nickname, body.nickname)),
    ),
  ).catch((error: unknown) => {
    // Nobody else can have its handle, so this is the wanted academy.
    const earlier = useStore.getState().myAcademies.find(({ handle }) => handle === form.handle);
    if (!isDoneBefore(error) || !earlier) throw error;
    return earlier;
  });
  await refreshMe().catch(() => undefined); // if this fails, the academy still exists
  return 'academy' in answer ? answer.academy.id : answer.id;
}
