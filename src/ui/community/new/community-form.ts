/** The form for a new community, and its request. */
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
  /** The path of a local file. */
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

/** The request's body. The photo is sent once the community exists. */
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
  /** Null while it is unknown whether the link is free. */
  answer: NameCheckAnswer | null;
}

/** Only a private community can do without a link. */
const isLinkFine = ({ link, visibility }: CommunityForm, { shortest, answer }: LinkState) =>
  link === '' ? visibility === 'private' : link.length >= shortest && answer?.ok === true;

/**
 * A form that was sent before may be sent again although its link is taken: perhaps by this very
 * community, if the answer was lost.
 */
export const isComplete = (form: CommunityForm, link: LinkState, wasSent: boolean): boolean =>
  form.name.trim().length >= SHORTEST_NAME && (wasSent || isLinkFine(form, link));
