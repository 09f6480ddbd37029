/** Cards that messages and chats show. */
import type { Done } from './contract';
import type { Need, Needs } from './needs';

/** A linked page. Without a title, it isn't shown. */
export interface LinkPreviewRecord {
  title?: string | null;
  /** What a press opens. */
  url?: string | null;
  site?: string | null;
  desc?: string | null;
  image?: string | null;
}

export interface LessonCardRecord {
  poster_url?: string | null;
  /** In seconds. */
  duration?: number | null;
}

/** A chat's support bot. */
export interface AssistantRecord {
  name: string;
  /** Whether members may ask it questions. */
  can_ask: boolean;
}

export interface AssistantAnswer {
  bot?: AssistantRecord | null;
}

export interface CardCalls {
  'GET /link-preview': { query: { url: string }; answer: LinkPreviewRecord };
  'GET /chats/:id/lessons/:lesson/card': { answer: LessonCardRecord };
  'GET /chats/:id/bot-info': { answer: AssistantAnswer };
  'POST /chats/:id/promo': {
    body: { chat: string; text?: string };
    answer: Done;
    repeat: 'after a look';
  };
}

const linkPreviewNeeds = {
  title: ['perhaps', 'text'],
  url: ['perhaps', 'text'],
  site: ['perhaps', 'text'],
  desc: ['perhaps', 'text'],
  image: ['perhaps', 'text'],
} satisfies Need<LinkPreviewRecord>;

const lessonCardNeeds = {
  poster_url: ['perhaps', 'text'],
  duration: ['perhaps', 'number'],
} satisfies Need<LessonCardRecord>;

const assistantNeeds = { bot: ['perhaps', { name: 'text' }] } satisfies Need<AssistantAnswer>;

export const cardAnswers = {
  'GET /link-preview': linkPreviewNeeds,
  'GET /chats/:id/lessons/:lesson/card': lessonCardNeeds,
  'GET /chats/:id/bot-info': assistantNeeds,
} satisfies Needs<CardCalls>;
