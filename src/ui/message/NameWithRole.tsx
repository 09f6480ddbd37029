import { StyleSheet } from 'react-native';
import { direction } from '@/i18n';
import { Txt, type TxtProps } from '../kit';

interface NameWithRoleProps extends TxtProps {
  name: string;
  /** What the person is in the chat; '' for a mere member. */
  post: string;
}

/** "Ann · Owner" in one line: the name comes first, whatever language it is in. */
export const NameWithRole = ({ name, post, style, ...text }: NameWithRoleProps) => (
  <Txt numberOfLines={1} {...text} style={[style, post !== '' && styles.withRole]}>
    {post ? `\u2068${name}\u2069 · ${post}` : name}
  </Txt>
);

const styles = StyleSheet.create({
  // A name alone keeps its own direction, or it would be cut off at its beginning.
  withRole: { writingDirection: direction },
});
