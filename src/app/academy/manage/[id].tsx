import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/academy/manage/ManageAcademy')).ManageAcademy,
  'academy.manage.manageAcademyId',
);

export default function ManageAcademy() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <Body key={id} id={id} />;
}
