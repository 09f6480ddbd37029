import { ask } from '@/lib/ask';
import type { JoinFormRecord } from '@/lib/records';
import { keptForms } from '../kit';

export interface JoinForm extends JoinFormRecord {
  /** Of the community. */
  title?: string;
}

/** What was filled in. Answers belong to their questions: the owner may change those meanwhile. */
export interface Filled {
  answers: Readonly<Record<string, string>>;
  hasAccepted: boolean;
}

/** Kept for each community until its form is sent. */
export const filledForms = keptForms<Filled>({ answers: {}, hasAccepted: false });

export async function fetchJoinForm(chatId: string): Promise<JoinForm> {
  const [answer, about] = await Promise.all([
    ask('GET /chats/:id/join-form', { id: chatId }),
    ask('GET /chats/:id', { id: chatId }),
  ]);
  return { ...answer.form, title: about.chat.title };
}

/** As it was typed. Questions are anybody's words, "constructor" among them. */
export const answerTo = ({ answers }: Filled, question: string): string =>
  Object.hasOwn(answers, question) ? answers[question]! : '';

/** As the server takes it. */
export const joiningOf = ({ questions, rules }: JoinForm, filled: Filled) => ({
  answers: questions.map((question) => answerTo(filled, question).trim()),
  accept_rules: !!rules && filled.hasAccepted,
});

export const isComplete = ({ questions, rules }: JoinForm, filled: Filled): boolean =>
  questions.every((question) => answerTo(filled, question).trim() !== '') &&
  (!rules || filled.hasAccepted);
