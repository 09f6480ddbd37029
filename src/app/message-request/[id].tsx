import { useLocalSearchParams } from 'expo-router';
import { t } from '@/i18n';
import { useStore } from '@/lib/store';
import { lazyScreen } from '@/ui/common/lazy-screen';
import { privateContactLabel } from '@/ui/requests/private-contact-label';

const Body = lazyScreen(
  async () => (await import('@/ui/requests/thread/MessageRequest')).MessageRequest,
  ({ id, reviewer }) =>
    reviewer ? t('privateRequests.title') : privateContactLabel(useStore.getState().chats[id]),
);

/** A parameter that is repeated in the address arrives as an array and counts as missing. */
const single = (value: string | string[] | undefined) => (typeof value === 'string' ? value : '');

export default function MessageRequestScreen() {
  const { id, request, reviewer, closed } = useLocalSearchParams();
  return (
    <Body
      id={single(id)}
      request={single(request)}
      reviewer={single(reviewer)}
      closed={single(closed)}
    />
  );
}
