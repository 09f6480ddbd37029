import { Component, type ReactNode } from 'react';

interface FrozenProps {
  isFrozen: boolean;
  children?: ReactNode;
}

/** Keeps its last content while frozen: a window's owner often clears it before it has gone. */
export class Frozen extends Component<FrozenProps> {
  override shouldComponentUpdate = ({ isFrozen }: FrozenProps): boolean => !isFrozen;
  override render = (): ReactNode => this.props.children;
}
