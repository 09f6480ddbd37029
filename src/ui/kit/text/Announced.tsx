import { useEffect } from 'react';
import { announce } from '@/platform/announce';
import { Txt, type TxtProps } from './Txt';

export interface AnnouncedProps extends Omit<TxtProps, 'children'> {
  children: string | null;
}

/** A text that comes and goes. Screen readers say it when it appears. */
export function Announced({ children, ...rest }: AnnouncedProps) {
  useEffect(() => {
    if (children) announce(children);
  }, [children]);
  return children ? <Txt {...rest}>{children}</Txt> : null;
}
