import { ApiError } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import { refreshMe, useStore } from '@/lib/store';

export interface AcademyForm {
  name: string;
  handle: string;
  about: string;
  /** The owner's name in the academy's groups. */
  nickname: string;
}

const isTaken = (error: unknown) => error instanceof ApiError && error.code === 'handle_taken';

/** Gives the new academy's id; also when it was made before and the answer got lost on the way. */
export async function createAcademy(form: AcademyForm): Promise<string> {
  try {
    const answer = await ask('POST /academies', { body: form });
    await refreshMe().catch(() => undefined); // the academy is there all the same
    return answer.academy.id;
  } catch (error) {
    if (!isTaken(error)) throw error;
    await refreshMe();
    const made = useStore
      .getState()
      .myAcademies.find(
        ({ role, handle, name }) =>
          role === 'owner' && handle === form.handle && name.trim() === form.name.trim(),
      );
    if (!made) throw error;
    return made.id;
  }
}
