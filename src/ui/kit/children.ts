import { Children, Fragment, isValidElement, type ReactNode } from 'react';

export interface Part {
  /** Stays the same when other children come or go. */
  key: string;
  part: ReactNode;
}

/** The children in one flat list, those of fragments and arrays included, without empty ones. */
export const partsOf = (children: ReactNode, place = ''): Part[] =>
  Children.toArray(children).flatMap((part, index) => {
    const key = `${place}${isValidElement(part) ? part.key : index}`;
    return isValidElement<{ children?: ReactNode }>(part) && part.type === Fragment
      ? partsOf(part.props.children, key)
      : [{ key, part }];
  });
