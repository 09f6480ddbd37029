import { direction, isRTL } from '@/i18n';
import { hasArabicLetters, isolateLtr, isolateRtl, textDirection } from '@/i18n/text';
import { Txt, type TxtProps } from './Txt';

const runsAgainst = (text: string): boolean =>
  isRTL ? /\p{Script=Latin}/u.test(text) : hasArabicLetters(text);

/** Names and places in another script stay in one piece, or they would change places with their neighbours. */
const held = (fact: string): string => {
  if (!runsAgainst(fact)) return fact;
  return textDirection(fact) === 'rtl' ? isolateRtl(fact) : isolateLtr(fact);
};

type MaybeFacts = readonly (string | false | null | undefined)[];

/** "Ann · Pixel 8 · Riyadh": what is known, in this order. */
export const joinFacts = (facts: MaybeFacts): string =>
  facts
    .filter(Boolean)
    .map((fact) => held(fact as string))
    .join(' · ');

interface FactsProps extends Omit<TxtProps, 'children'> {
  of: MaybeFacts;
}

/** Facts side by side. Nothing at all draws nothing. */
export function Facts({ of, style, ...rest }: FactsProps) {
  const facts = joinFacts(of);
  if (facts === '') return null;
  return (
    <Txt {...rest} style={[{ writingDirection: direction }, style]}>
      {facts}
    </Txt>
  );
}
