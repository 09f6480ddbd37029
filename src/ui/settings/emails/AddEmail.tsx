import type { Href } from 'expo-router';
import { router } from '@/lib/navigation';
import { AddCourseEmail } from '../../joining/AddCourseEmail';
import { Header, Screen } from '../../kit';

/** Back to the addresses, which a link may have left out. */
const leave = () =>
  router.run((bound) => {
    if (bound.canGoBack()) bound.back();
    else bound.replace('/settings/emails' as Href);
  });

export const AddEmail = () => (
  <Screen>
    <Header />
    <AddCourseEmail onDone={leave} />
  </Screen>
);
