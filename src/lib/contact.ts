/** Where people turn to without the app. A build may name its own. */
import { SHARE } from './api';

/** As the texts name them. */
const WRITTEN = {
  email: 'support@kelvor.example',
  page: 'https://kelvor.example/delete-account',
};

const SUPPORT_EMAIL = process.env.EXPO_PUBLIC_SUPPORT_EMAIL ?? WRITTEN.email;

const SERVER = /^https?:\/\/[^/]+/.exec(process.env.EXPO_PUBLIC_API_URL ?? SHARE)?.[0] ?? SHARE;

/** Deletes an account from a browser; the server has it unless the build says otherwise. */
const ACCOUNT_DELETION_PAGE =
  process.env.EXPO_PUBLIC_ACCOUNT_DELETION_URL ?? `${SERVER}/delete-account`;

/** Puts this build's own into a text. */
export const withContacts = (text: string): string =>
  text.replace(WRITTEN.email, SUPPORT_EMAIL).replace(WRITTEN.page, ACCOUNT_DELETION_PAGE);
