/** What messages and chats show besides their own words. */
import type { Done } from './calls';

/** A linked page. Without a title there is nothing to show. */
export interface LinkPreviewRecord {
  title?: string;
  /** What a press opens. */
  url: string;
  site: string;
  desc?: string;
  image?: string;
}

export interface LessonCardRecord {
  poster_url?: string | null;
  /** In seconds. */
  duration?: number | null;
}

/** A chat's support bot. */
export interface AssistantRecord {
  name: string;
  /** Members may put questions to it. */
  can_ask: boolean;
}

export interface AssistantAnswer {
  bot: AssistantRecord | null;
}

export interface CardCalls {
  'GET /link-preview': LinkPreviewRecord;
  'GET /chats/:id/lessons/:lesson/card': LessonCardRecord;
  'GET /chats/:id/bot-info': AssistantAnswer;
  'POST /chats/:id/promo': Done;
}
