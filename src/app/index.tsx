import { Text, View } from 'react-native';
import { kvGet, kvSet } from '@/lib/db';

export default function Start() {
  const count = (kvGet<number>('starts') ?? 0) + 1;
  kvSet('starts', count);
  return (
    <View style={{ padding: 40 }}>
      <Text>{`started ${count}`}</Text>
    </View>
  );
}
