import { lazyScreen } from '@/ui/shell/lazy-screen';

export default lazyScreen(
  async () => (await import('@/ui/academy/NewAcademy')).NewAcademy,
  'academy.newAcademyNew',
);
