import type { ReactNode } from 'react';

export interface ProtectionGateProps {
  /** The chat whose content is shown. */
  chatId: string;
  video?: boolean;
  children?: ReactNode;
}

/** Wraps protected content. It has no condition to check, so it renders its children. */
export const ProtectionGate = ({ children }: ProtectionGateProps): ReactNode => children;
