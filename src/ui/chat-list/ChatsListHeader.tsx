import { StyleSheet, View } from 'react-native';
import { TextColumn } from '../kit';
import { useTheme } from '../kit/look/theme';
import { GlobalPrivateRequestsRow } from '../requests/shortcuts/GlobalPrivateRequestsRow';
import { StudentPendingRequests } from '../requests/shortcuts/StudentPendingRequests';

/** Above all chats: private requests, for the teams that get them and for their writers. */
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
  /** Never 0 high: the list would keep such a header above the visible part when it grows. */
  header: { minHeight: StyleSheet.hairlineWidth },
});
