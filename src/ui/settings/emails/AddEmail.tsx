import { goBackOr } from '@/lib/navigation';
import { AddCourseEmail } from '../../joining/AddCourseEmail';
import { Header, Screen } from '../../kit';

/** Goes back to the addresses, also if a link opened this screen directly. */
const leave = () => goBackOr('/settings/emails');

export const AddEmail = () => (
  <Screen>
    <Header />
    <AddCourseEmail onDone={leave} />
  </Screen>
);
