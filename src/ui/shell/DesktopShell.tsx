import type { ReactNode } from 'react';

interface DesktopShellProps {
  /** Signed in, with a complete profile. */
  authed: boolean;
  children: ReactNode;
}

/** The place for what a desktop build draws around the screens; this one adds nothing. */
export const DesktopShell = ({ children }: DesktopShellProps) => children;
