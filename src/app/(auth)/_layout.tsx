import { Stack } from 'expo-router';
import { useTheme } from '@/ui/kit/look/theme';

export { ScreenFailure as ErrorBoundary } from '@/ui/common/ScreenFailure';

export default function AuthLayout() {
  const { bg } = useTheme();
  return <Stack screenOptions={{ headerShown: false, contentStyle: { backgroundColor: bg } }} />;
}
