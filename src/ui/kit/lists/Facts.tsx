import { direction } from '@/i18n';
import { joinFacts } from '@/i18n/format';
import { Txt, type TxtProps } from '../text/Txt';

interface FactsProps extends Omit<TxtProps, 'children'> {
  of: Parameters<typeof joinFacts>[0];
}

/** Facts in one line, in the order of the interface's language. Renders nothing without any. */
export function Facts({ of, style, ...rest }: FactsProps) {
  const facts = joinFacts(of);
  if (facts === '') return null;
  return (
    <Txt {...rest} style={[{ writingDirection: direction }, style]}>
      {facts}
    </Txt>
  );
}
