import { goBackOr } from '@/lib/navigation';
import { AddCourseEmail } from '../../joining/AddCourseEmail';
import { Header, Screen } from '../../kit';

/** Back to the addresses, which a link may have left out. */
const leave = () => goBackOr('/settings/emails');

export const AddEmail = () => (
  <Screen>
    <Header />
    <AddCourseEmail onDone={leave} />
  </Screen>
);
