/** What a new community is made of. */
import type { BrandReference, NameCheckAnswer } from '@/lib/records';

type Format = 'group' | 'channel';
export type Visibility = 'public' | 'request' | 'private';

export interface CommunityForm {
  format: Format;
  name: string;
  about: string;
  /** The end of the public address. */
  link: string;
  visibility: Visibility;
  signals: boolean;
  /** A local file. */
  photo: string | null;
  company: BrandReference | null;
}

export const EMPTY: CommunityForm = {
  format: 'group',
  name: '',
  about: '',
  link: '',
  visibility: 'public',
  signals: false,
  photo: null,
  company: null,
};

export const LONGEST_NAME = 60;
export const LONGEST_ABOUT = 300;
export const LONGEST_LINK = 32;
const SHORTEST_NAME = 2;

export const shortestLink = (isPlatformAdmin: boolean): number => (isPlatformAdmin ? 4 : 5);

/** What the server is told. The photo follows once the community is there. */
export const inputOf = (form: CommunityForm) => ({
  title: form.name.trim(),
  about: form.about.trim(),
  handle: form.link || undefined,
  format: form.format,
  visibility: form.visibility,
  signals: form.signals,
  brand_id: form.company?.id,
});

export interface LinkState {
  shortest: number;
  /** Null while it isn't known whether the link can be had. */
  answer: NameCheckAnswer | null;
}

/** Only a community that nobody finds may do without a link. */
const isLinkFine = ({ link, visibility }: CommunityForm, { shortest, answer }: LinkState) =>
  link === '' ? visibility === 'private' : link.length >= shortest && answer?.ok === true;

/**
 * What was sent already may be sent again although its link is taken: perhaps by this very community, of which the
 * answer was lost.
 */
export const isComplete = (form: CommunityForm, link: LinkState, wasSent: boolean): boolean =>
  form.name.trim().length >= SHORTEST_NAME && (wasSent || isLinkFine(form, link));
