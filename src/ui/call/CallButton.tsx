import { StyleSheet, View } from 'react-native';
import { Icon, type IconName, Press, Txt } from '../kit';

const COLOURS = {
  answer: { fill: '#2C8A4B', ink: '#fff' },
  end: { fill: '#D13B30', ink: '#fff' },
  muted: { fill: '#fff', ink: '#17212B' },
  microphone: { fill: 'rgba(255,255,255,0.18)', ink: '#fff' },
};

interface CallButtonProps {
  kind: keyof typeof COLOURS;
  icon: IconName;
  title: string;
  onPress: () => void;
  /** Turns the icon: a receiver that is hung up. */
  isTurned?: boolean;
  disabled?: boolean;
}

export function CallButton({ kind, icon, title, isTurned, ...press }: CallButtonProps) {
  const { fill, ink } = COLOURS[kind];
  const isSwitch = kind === 'muted' || kind === 'microphone';
  return (
    <Press
      {...press}
      accessibilityLabel={title}
      accessibilityState={isSwitch ? { selected: kind === 'microphone' } : undefined}
      style={styles.button}
    >
      <View style={[styles.sign, { backgroundColor: fill }]}>
        <View style={isTurned && styles.turned}>
          <Icon name={icon} size={28} color={ink} />
        </View>
      </View>
      <Txt size={13.5} color="#fff" center>
        {title}
      </Txt>
    </Press>
  );
}

const styles = StyleSheet.create({
  button: { flex: 1, maxWidth: 150, alignItems: 'center', gap: 8, borderRadius: 18 },
  sign: { width: 70, height: 70, borderRadius: 35, alignItems: 'center', justifyContent: 'center' },
  turned: { transform: [{ rotate: '135deg' }] },
});
