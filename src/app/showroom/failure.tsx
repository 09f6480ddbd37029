import { Redirect } from 'expo-router';
import { Empty, Header, Screen } from '@/ui/kit';

/** Throws until `isMended` is set, to test that one failing screen leaves the others intact. */
export default function Failure() {
  if (process.env.EXPO_PUBLIC_SHOWROOM !== '1') return <Redirect href="/" />;
  if (!(globalThis as { isMended?: boolean }).isMended) throw new Error('Fails on purpose');
  return (
    <Screen>
      <Header />
      <Empty icon="check" title="Mended" />
    </Screen>
  );
}
