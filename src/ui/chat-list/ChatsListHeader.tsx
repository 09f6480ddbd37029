import { StyleSheet, View } from 'react-native';
import { TextColumn } from '../kit';
import { useTheme } from '../kit/look/theme';
import { GlobalPrivateRequestsRow } from '../requests/shortcuts/GlobalPrivateRequestsRow';
import { StudentPendingRequests } from '../requests/shortcuts/StudentPendingRequests';

/** Begins the whole list of chats: what members have written to teams, for the teams and for those who wrote it. */
export function ChatsListHeader() {
  const { surface } = useTheme();
  return (
    <TextColumn>
      <View style={[styles.header, { backgroundColor: surface }]}>
        <GlobalPrivateRequestsRow />
        <StudentPendingRequests />
      </View>
    </TextColumn>
  );
}

const styles = StyleSheet.create({
  /** The list would take a header without any height for one that lies above what is seen, and keep it there as it grows. */
  header: { minHeight: StyleSheet.hairlineWidth },
});
