import { ask } from '@/lib/ask';
import type { JoinFormRecord } from '@/lib/records';
import { keptForms } from '../kit';

export interface JoinForm extends JoinFormRecord {
  /** The community's title. */
  title?: string;
}

/** What was filled in. Answers are kept by question, since the owner may change the questions. */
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

/** The answer as typed. Checks own properties, since a question may be "constructor". */
export const answerTo = ({ answers }: Filled, question: string): string =>
  Object.hasOwn(answers, question) ? answers[question]! : '';

/** The answers as the server takes them. */
export const joiningOf = ({ questions, rules }: JoinForm, filled: Filled) => ({
  answers: questions.map((question) => answerTo(filled, question).trim()),
  accept_rules: !!rules && filled.hasAccepted,
});

export const isComplete = ({ questions, rules }: JoinForm, filled: Filled): boolean =>
  questions.every((question) => answerTo(filled, question).trim() !== '') &&
  (!rules || filled.hasAccepted);
