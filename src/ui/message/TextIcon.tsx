import { Icon, type IconProps } from '../kit';
import { useInterfaceScale } from '../kit/look/theme';

/** An icon in a line of text, which grows with the text. */
export function TextIcon({ size = 13, ...rest }: IconProps) {
  return <Icon size={size * useInterfaceScale()} {...rest} />;
}
