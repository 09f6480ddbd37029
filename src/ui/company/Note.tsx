import { StyleSheet } from 'react-native';
import { Txt } from '../kit';

/** Shown in a section without rows. */
export const Note = ({ children }: { children: string }) => (
  <Txt dim={2} style={styles.note}>
    {children}
  </Txt>
);

const styles = StyleSheet.create({ note: { paddingHorizontal: 16, paddingVertical: 14 } });
