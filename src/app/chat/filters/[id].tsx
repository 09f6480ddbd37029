import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/community/rules/MessageFilters')).MessageFilters,
  'chat.filters.messageFiltersId',
);

export default function FiltersScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <Body key={id} id={id} />;
}
