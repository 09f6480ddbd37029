/*
 * Creates polls, takes votes, closes polls and lists who voted. A poll is part of its message:
 * votes map an account to the option ids it chose, and each change to them is announced with
 * `changed`. The routes check the rules, such as single choice or a closed poll, before they touch
 * the poll; `vote` itself checks nothing, so its callers must.
 */
import { entered, isTeam, isTheirs, pollIsOver, reached } from '../access';
import { flag, list, maybe, one, text, whole } from '../checks';
import { changed, post } from '../posting';
import { refuse, route } from '../router';
import { identityFor, messageFor } from '../views';
import type { Chat, Message, Poll, World } from '../world';
import { asAllowed } from './filter';
import { checkRight } from './message';

/** A poll without votes; its options are 0, 1, ... */
export const newPoll = (options: string[], more: Partial<Poll> = {}): Poll => ({
  options: options.map((option, i) => ({ id: i, text: option })),
  votes: new Map(),
  multiple: false,
  quiz: false,
  anonymous: false,
  closesAt: null,
  closed: false,
  correct: null,
  explanation: '',
  ...more,
});

/** Without options, withdraws the vote. */
export function vote(world: World, chat: Chat, message: Message, voter: string, options: number[]) {
  // A new vote replaces the voter's earlier one as a whole; choices aren't merged.
  if (options.length === 0) message.poll?.votes.delete(voter);
  else message.poll?.votes.set(voter, options);
  changed(world, chat, message);
}

export const pollRoutes = [
  route(
    'POST',
    '/chats/:id/polls',
    {
      body: {
        question: text(0, 300),
        options: list(text(0, 100), 0, 12),
        anonymous: flag,
        multiple: flag,
        quiz: flag,
        correct: maybe(whole(0, 11)),
        explanation: text(0, 200),
        duration: one(0, 300, 3600, 28_800, 86_400, 259_200, 604_800),
      },
    },
    ({ world, me, at, body }) => {
      const { chat, member } = entered(world, at.id, me);
      // Question and options are checked as one text, so that the rules for text messages cover
      // the options too.
      checkRight(world, chat, member, 'text', [body.question, ...body.options].join('\n'));
      if (!isTeam(member) && !chat.memberPerms.polls) refuse(403, 'members_cannot_polls');
      // Blank options are dropped before the count, so "A", " ", "B" makes a poll of two.
      const options = body.options.map((option) => option.trim()).filter((option) => option !== '');
      if (body.question.trim().length < 2) refuse(400, 'poll_question');
      if (options.length < 2) refuse(400, 'poll_options');
      // Compares the trimmed texts exactly: "Yes" and "Yes " are duplicates, "Yes" and "yes"
      // aren't.
      if (new Set(options).size < options.length) refuse(400, 'poll_duplicate');
      // A missing answer looks up index -1, which is undefined, so a quiz without a correct option
      // is refused as well.
      if (body.quiz && options[body.correct ?? -1] === undefined) refuse(400, 'poll_correct');
      // The question goes first, because the results are split by position below. One hidden part
      // hides the whole message.
      const allowed = [body.question.trim(), ...options].map((text) =>
        asAllowed(world, chat, member, { text }),
      );
      const [question, ...answers] = allowed.map(({ text }) => text);
      member.lastSentAt = world.now();
      // `duration` is in seconds and 0 means no end: 3600 closes the poll 3,600,000 ms from now. A
      // quiz drops `multiple`, and an ordinary poll drops the correct answer and the explanation.
      post(world, chat, {
        id: world.newId('pl_'),
        kind: 'poll',
        text: question!,
        hidden: allowed.some(({ hidden }) => hidden),
        sender: me,
        anonymous: member.anonymous,
        poll: newPoll(answers, {
          multiple: body.multiple && !body.quiz,
          quiz: body.quiz,
          anonymous: body.anonymous,
          closesAt: body.duration === 0 ? null : world.now() + body.duration * 1000,
          correct: body.quiz ? body.correct! : null,
          explanation: body.quiz ? body.explanation : '',
        }),
      });
    },
  ),

  route(
    'POST',
    '/chats/:id/messages/:seq/vote',
    { body: { options: list(whole(0, 11), 0, 12) } },
    ({ world, me, at, body }) => {
      const { chat, message } = reached(world, at.id, at.seq, me);
      const poll = message.poll ?? refuse(404, 'message_not_found');
      // Without this, [2, 2] would count as two choices and fail in a single-choice poll.
      const options = [...new Set(body.options)];
      if (pollIsOver(world, message)) refuse(409, 'poll_closed');
      // An answer to a quiz is final: it can be neither changed nor withdrawn.
      if (poll.quiz && poll.votes.has(me)) refuse(409, 'quiz_answered');
      if (options.some((id) => !poll.options.some((option) => option.id === id)))
        refuse(400, 'poll_options');
      if (options.length > 1 && !poll.multiple) refuse(400, 'poll_options');
      // An empty list passes the checks above and withdraws the vote.
      vote(world, chat, message, me, options);
      return { message: messageFor(world, chat, message, me) };
    },
  ),

  route('POST', '/chats/:id/messages/:seq/poll-close', {}, ({ world, me, at }) => {
    const { chat, member, message } = reached(world, at.id, at.seq, me);
    const poll = message.poll ?? refuse(404, 'message_not_found');
    if (!isTheirs(member, message) && !isTeam(member)) refuse(403, 'forbidden');
    // Closing a closed poll succeeds without announcing a change again.
    if (!poll.closed) {
      poll.closed = true;
      changed(world, chat, message);
    }
    return { message: messageFor(world, chat, message, me) };
  }),

  route('GET', '/chats/:id/messages/:seq/voters', {}, ({ world, me, at }) => {
    const { chat, member, message } = reached(world, at.id, at.seq, me);
    const poll = message.poll ?? refuse(404, 'message_not_found');
    // Applies to everyone, including the team and the author.
    if (poll.anonymous) refuse(403, 'poll_anonymous');
    // While the poll runs, others must vote before they see the voters. The author needn't.
    if (!poll.votes.has(me) && !pollIsOver(world, message) && !isTheirs(member, message))
      refuse(403, 'vote_first');
    const voter = (id: string) => {
      // Members who are anonymous in the chat appear under their substitute identity, not their
      // account id. Voters who have left are no longer members, so they appear by account.
      if (!chat.members.get(id)?.anonymous) return { id, name: world.accounts.get(id)?.name ?? '' };
      const { id: hidden, name } = identityFor(chat, id, '');
      return { id: hidden, name };
    };
    // In a multiple-choice poll, a voter is listed under each option they chose.
    return {
      options: poll.options.map((option) => ({
        ...option,
        voters: [...poll.votes].filter(([, v]) => v.includes(option.id)).map(([id]) => voter(id)),
      })),
    };
  }),
];
