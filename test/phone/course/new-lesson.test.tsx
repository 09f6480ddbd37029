/*
 * Tests that saving in the course editor survives a lost answer and doesn't undo what another
 * teacher has written. That teacher is played by changing the server's own course record while the
 * page still holds older values, and the same record then shows what the save really wrote. The
 * order matters: if the record were changed before the page had loaded, the page would already
 * know the new text.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { useToast } from '@/lib/toast';
import { courseOf } from '../../../server/api/course';
import { serverForAll } from '../../local-server';
import { said } from '../notices';
import { goTo, openApp, signIn, signOut } from '../whole-app';

const server = serverForAll();
afterEach(signOut);

test('a new lesson whose answer was lost is found and shown as saved', async () => {
  server.join('sailing', 'ann', { role: 'owner' });
  const chat = server.chat('sailing', { kind: 'community', title: 'Sailing', course: true });
  openApp(server, '/chats');
  await signIn(server, 'ann');
  goTo('/course/edit/new?chat=sailing');
  fireEvent.changeText(await screen.findByLabelText('Lesson title'), 'Knots');
  await waitFor(() => expect(server.seen('GET /chats/:id/course')).toHaveLength(1));

  server.loseAnswer('POST /chats/:id/lessons');
  fireEvent.press(screen.getByRole('button', { name: 'Save lesson' }));
  // The button's new name shows that the page has found the lesson on the server, so later saves
  // change it instead of adding a second one.
  await screen.findByRole('button', { name: 'Save details' });
  await waitFor(() => expect(said()).toBe('Lesson saved'));
  const { lessons } = courseOf(server.world, chat);
  expect(lessons.map(({ title }) => title)).toEqual(['Knots']);

  // Another teacher changes the title. The next save here doesn't send the old one again.
  lessons[0]!.title = 'Ten knots';
  fireEvent.changeText(screen.getByLabelText(/^Lesson description/), 'With a rope');
  fireEvent.press(screen.getByRole('button', { name: 'Save details' }));
  await waitFor(() =>
    expect(lessons[0]).toMatchObject({ title: 'Ten knots', about: 'With a rope' }),
  );
  // The form takes up the other teacher's title once its own save is through.
  await waitFor(() => expect(screen.getByLabelText('Lesson title').props.value).toBe('Ten knots'));
});

test('lessons by link are saved with a single notice', async () => {
  server.join('rowing', 'bob', { role: 'owner' });
  const chat = server.chat('rowing', { kind: 'community', title: 'Rowing', course: true });
  openApp(server, '/chats');
  await signIn(server, 'bob');
  const notices: string[] = [];
  // Collects the notices as the store changes, since a look at the end would show just the last
  // one and miss a notice that came before it.
  const stop = useToast.subscribe(({ notice: said }) => said && notices.push(said.text));
  goTo('/course/links/rowing');
  fireEvent.changeText(await screen.findByLabelText('Video link'), 'https://youtu.be/dQw4w9WgXcQ');
  fireEvent.changeText(screen.getByLabelText('Lesson title'), 'Oars');
  fireEvent.press(screen.getByRole('button', { name: 'Preview' }));
  fireEvent.press(await screen.findByRole('button', { name: 'Save lessons' }));
  await waitFor(() => expect(notices).toEqual(['Lessons saved (1).']));
  stop();
  expect(courseOf(server.world, chat).lessons.map(({ title }) => title)).toEqual(['Oars']);
});

test('saving a course’s name keeps what another teacher has written meanwhile', async () => {
  server.join('diving', 'cid', { role: 'owner' });
  const chat = server.chat('diving', { kind: 'community', title: 'Diving', course: true });
  const course = courseOf(server.world, chat);
  openApp(server, '/chats');
  await signIn(server, 'cid');
  goTo('/course/manage/diving');
  const name = await screen.findByLabelText(/^Course name/);
  // Written after the page has loaded, so the page's own copy of the description is out of date
  // when the name is saved.
  course.about = 'With a lamp';
  fireEvent.changeText(name, 'Night diving');
  fireEvent.press(screen.getByRole('button', { name: 'Save name and description' }));
  await waitFor(() =>
    expect(course).toMatchObject({ title: 'Night diving', about: 'With a lamp' }),
  );

  server.loseAnswer('PUT /chats/:id/course');
  fireEvent.changeText(name, 'Deep diving');
  const save = () => screen.getByRole('button', { name: 'Save name and description' });
  await waitFor(() => expect(save()).toBeEnabled()); // the first answer may still be on its way
  fireEvent.press(save());
  await waitFor(() => expect(course.title).toBe('Deep diving'));
  course.about = 'With two lamps';
  // The three requests are the first save, the one whose answer was lost and its repetition. The
  // repetition must leave 'With two lamps' alone, although the page never loaded that text before
  // the save.
  await waitFor(() => expect(server.seen('PUT /chats/:id/course')).toHaveLength(3));
  expect(course).toMatchObject({ title: 'Deep diving', about: 'With two lamps' });
});
