/*
 * Builds one community, fills it with ordinary conversation, and then posts polls that differ in
 * their settings. The question is the text of the message, and `asked` attaches the poll as its
 * content. Closing times are relative to the start of the server, so open polls can run out while
 * it is in use.
 */
import { addChat, type World } from '../../world';
import { speakers } from '../cast';
import { avatar, DAY, HOUR, leaveUnread, MINUTE, people, poll, talk, tell } from '../scenery';

/** Polls and quizzes: open, closed or ending soon, with one answer or several, named or secret. */
export function books(world: World, longAgo: number) {
  const chat = addChat(world, {
    id: 'c_books',
    kind: 'community',
    title: 'Sunday Book Club',
    about: 'One book a month. Opinions welcome, spoilers marked.',
    avatar: avatar(world, 52),
    handle: 'sunday_books',
    createdBy: 'u_ada',
    createdAt: longAgo,
    furtherMembers: 61,
    joinForm: { questions: ['What are you reading right now?'], rules: '', review: false },
  });
  const team = { u_ada: { role: 'owner' }, u_omar: { role: 'admin' } } as const;
  // `u_ada` and `u_omar` keep their roles even if the speakers include them, because `people`
  // skips members already present.
  people(chat, team, ['u_sam', 'u_layla', ...speakers('en'), ...speakers('es')], longAgo);
  // Ends 4,320 minutes ago, before the oldest poll at 2,800, so the messages stay in order of
  // time.
  talk(world, chat, 'en', 90, { quietFor: 3 * DAY });
  const now = world.now();
  const asked = (what: ReturnType<typeof poll>) => ({ kind: 'poll', poll: what }) as const;
  // Votes are indexes from 0: in the first poll, option 1 gets four votes, and options 0 and 2 one
  // each. `u_sam` has voted in the two closed polls but in none of the open ones, so that member
  // can still answer them. In the closed quiz, `u_sam` chose 0 while 1 is correct, which shows a
  // wrong answer.
  tell(world, chat, [
    [
      2800,
      'u_ada',
      'Which book in September?',
      asked(
        poll(
          ['The Lighthouse Letters', 'A Short History of Almost Everything in the Kitchen', 'Salt'],
          { u_sam: 1, u_mei: 1, u_jonas: 0, u_peter: 1, u_ravi: 2, u_lucia: 1 },
          { closed: true },
        ),
      ),
    ],
    [
      1500,
      'u_peter',
      'Who wrote the letters in chapter three?',
      asked(
        poll(
          ['The captain', 'His sister', 'Nobody: they are dreamt'],
          { u_sam: 0, u_mei: 1, u_ada: 1 },
          {
            quiz: true,
            correct: 1,
            explanation: 'The ink gives her away on page 112.',
            closed: true,
          },
        ),
      ),
    ],
    [
      600,
      'u_mei',
      'When could you come? Choose all that fit.',
      asked(
        poll(
          ['Friday evening', 'Saturday morning', 'Saturday evening', 'Sunday'],
          { u_jonas: 3, u_ada: 3, u_ravi: 0 },
          { multiple: true, closesAt: now + 2 * DAY },
        ),
      ),
    ],
    [
      240,
      'u_ada',
      'Honestly: did you finish it?',
      asked(
        poll(
          ['Yes', 'Almost', 'I watched the film'],
          { u_mei: 0, u_jonas: 1, u_peter: 2, u_lucia: 2 },
          { anonymous: true, closesAt: now + 25 * MINUTE },
        ),
      ),
    ],
    [
      90,
      'u_jonas',
      'Which year does the story begin in?',
      asked(
        poll(
          ['1899', '1914', '1921'],
          { u_mei: 2, u_ada: 1 },
          {
            quiz: true,
            correct: 2,
            explanation: 'The newspaper on the first page says so.',
            closesAt: now + 5 * HOUR,
          },
        ),
      ),
    ],
    [30, 'u_lucia', 'Just finished it. What an ending!'],
  ]);
  // The three unread messages are the anonymous poll, the open quiz and the closing remark.
  leaveUnread(chat, { u_sam: 3 });
}
