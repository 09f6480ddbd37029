import { StyleSheet } from 'react-native';
import { TextColumn, Txt } from '../kit';

/** A heading above a list's cards, like that of a section. */
export const ListHeading = ({ children }: { children: string }) => (
  <TextColumn>
    <Txt w="bold" size={13} dim={3} accessibilityRole="header" style={styles.text}>
      {children}
    </Txt>
  </TextColumn>
);

const styles = StyleSheet.create({ text: { marginHorizontal: 18, marginBottom: 8 } });
