import { StyleSheet } from 'react-native';
import { Txt } from '../kit';

/** In place of the rows of a section that has none. */
export const Note = ({ children }: { children: string }) => (
  <Txt dim={2} style={styles.note}>
    {children}
  </Txt>
);

const styles = StyleSheet.create({ note: { paddingHorizontal: 16, paddingVertical: 14 } });
