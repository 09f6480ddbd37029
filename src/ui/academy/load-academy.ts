import { ask } from '@/lib/ask';
import type { AcademyPageAnswer } from '@/lib/records';

/** An academy by its handle or its id, with its courses and their groups. */
export const loadAcademy = (ref: string): Promise<AcademyPageAnswer> =>
  ask('GET /academies/:ref', { ref });
