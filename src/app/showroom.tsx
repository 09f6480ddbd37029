import { Redirect } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

/** Only in test builds; release builds don't contain it. */
const Showroom =
  process.env.EXPO_PUBLIC_SHOWROOM === '1'
    ? lazyScreen(async () => (await import('@/ui/showroom/Showroom')).Showroom)
    : null;

export default function ShowroomRoute() {
  return Showroom ? <Showroom /> : <Redirect href="/" />;
}
