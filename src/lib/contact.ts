/** Contact addresses outside the app. A build may set its own. */
import { SHARE } from './api';

/** The addresses that stand in the texts. */
const WRITTEN = {
  email: 'support@kelvor.example',
  page: 'https://kelvor.example/delete-account',
};

const SUPPORT_EMAIL = process.env.EXPO_PUBLIC_SUPPORT_EMAIL ?? WRITTEN.email;

const SERVER = /^https?:\/\/[^/]+/.exec(process.env.EXPO_PUBLIC_API_URL ?? SHARE)?.[0] ?? SHARE;

/** Page that deletes an account from a browser; on the server, unless the build sets another. */
const ACCOUNT_DELETION_PAGE =
  process.env.EXPO_PUBLIC_ACCOUNT_DELETION_URL ?? `${SERVER}/delete-account`;

/** Replaces the addresses in a text by this build's own. */
export const withContacts = (text: string): string =>
  text.replace(WRITTEN.email, SUPPORT_EMAIL).replace(WRITTEN.page, ACCOUNT_DELETION_PAGE);
