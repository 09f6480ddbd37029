import { type StyleProp, Text, type TextStyle } from 'react-native';
import type { CutTextProps } from './CutText';
import { Txt } from './Txt';

/** A text of at most `lines` lines. It may begin with words in another colour. */
export const CutText = (props: CutTextProps) => {
  const { lead, lines, children, style, writingDirection, ...rest } = props;
  return (
    <Txt
      {...rest}
      numberOfLines={lines}
      style={[style as StyleProp<TextStyle>, writingDirection && { writingDirection }]}
    >
      {lead?.text ? <Text style={{ color: lead.color }}>{lead.text}</Text> : null}
      {children}
    </Txt>
  );
};
