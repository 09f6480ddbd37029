/*
 * Shows the QR screen for the `url` route parameter, which stays undefined when the link has none.
 */
import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/qr/QrScreen')).QrScreen,
  'chat.paid.qrCodeId',
);

export default function Qr() {
  const { url } = useLocalSearchParams<{ url?: string }>();
  return <Body url={url} />;
}
