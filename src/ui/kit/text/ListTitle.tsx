import type { StyleProp, ViewStyle } from 'react-native';
import { CutText } from './CutText';
import type { TxtProps } from './Txt';

export interface ListTitleProps extends Omit<TxtProps, 'children' | 'style'> {
  children: string;
  /** The style of its box. For the letters there are `w`, `size` and `color`. */
  style?: StyleProp<ViewStyle>;
}

/** A title in a list or header. */
export const ListTitle = ({ numberOfLines = 1, ...rest }: ListTitleProps) => (
  <CutText lines={numberOfLines} {...rest} />
);
