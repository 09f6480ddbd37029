import type { StyleProp, ViewStyle } from 'react-native';
import { CutText } from './CutText';
import type { TxtProps } from './Txt';

export interface ListTitleProps extends Omit<TxtProps, 'children' | 'style'> {
  children: string;
  /** Of its place; how the letters look is said by `w`, `size` and `color`. */
  style?: StyleProp<ViewStyle>;
}

/** A title in a list or header. */
export const ListTitle = ({ numberOfLines = 1, ...rest }: ListTitleProps) => (
  <CutText lines={numberOfLines} {...rest} />
);
