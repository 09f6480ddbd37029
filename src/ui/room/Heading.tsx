import { Txt } from '../kit';

/** The heading of a part of the room. */
export const Heading = ({ children }: { children: string }) => (
  <Txt w="bold" size={14} dim={2} accessibilityRole="header">
    {children}
  </Txt>
);
