import { Component, type ReactNode } from 'react';

interface FrozenProps {
  isFrozen: boolean;
  children?: ReactNode;
}

/** Goes on showing what it showed last: a window's owner has often forgotten what was in it when it leaves. */
export class Frozen extends Component<FrozenProps> {
  override shouldComponentUpdate = ({ isFrozen }: FrozenProps): boolean => !isFrozen;
  override render = (): ReactNode => this.props.children;
}
