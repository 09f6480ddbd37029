import type { ReactNode } from 'react';

export interface ProtectionGateProps {
  /** The chat whose content is shown. */
  chatId: string;
  video?: boolean;
  children?: ReactNode;
}

/** Stands around what a chat protects. Nothing has to be met to see it, so it shows what it holds. */
export const ProtectionGate = ({ children }: ProtectionGateProps): ReactNode => children;
