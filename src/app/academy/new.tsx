import { lazyScreen } from '@/ui/common/lazy-screen';

export default lazyScreen(
  async () => (await import('@/ui/academy/NewAcademy')).NewAcademy,
  'academy.newAcademyNew',
);
