import { Stack } from 'expo-router';
import { useTheme } from '@/ui/theme';

export { ScreenFailure as ErrorBoundary } from '@/ui/shell/ScreenFailure';

export default function AuthLayout() {
  const { bg } = useTheme();
  return <Stack screenOptions={{ headerShown: false, contentStyle: { backgroundColor: bg } }} />;
}
