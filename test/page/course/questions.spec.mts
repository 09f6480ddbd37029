/*
 * Checks the list of questions to a course: a late answer for one filter must not replace the list
 * of another, and a question marked as answered has to leave those awaiting a reply.
 */
import { expect, test } from '../app.mts';
import { en } from '../conversation.mts';

test.use({ user: 'layla', world: 'lively' });

test('the questions for the latest filter stay, and answered ones move', async ({
  page,
  server,
  open,
}) => {
  // Keeps the first filter's list back, while the one requested after it is answered at once.
  const held = server.hold('GET /chats/c_course/questions');
  await open('/course/questions/c_course');
  await held.arrived;
  const filter = (name: string) => page.getByRole('radio', { name });
  await filter(en['chats.all']).click();
  const answered = page.getByRole('button', { name: en['course.questions.answeredId'] });
  const moveBack = page.getByRole('button', {
    name: en['course.questions.moveBackToUnansweredId'],
  });
  await expect(moveBack).toHaveCount(1);
  held.release();
  await page.waitForTimeout(500);
  await expect(moveBack).toHaveCount(1);

  await answered.first().click();
  // One question was answered from the start and two weren't, so a single one is left under the
  // next filter.
  await expect(moveBack).toHaveCount(2);
  await filter(en['course.questions.awaitingReply']).click();
  await expect(answered).toHaveCount(1);
  await answered.click();
  await expect(page.getByText(en['course.questions.noQuestionsAwaitingAReplyId'])).toBeVisible();
});
