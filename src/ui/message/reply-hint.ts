import { StyleSheet } from 'react-native';

/** The square behind a bubble that is being swiped. */
export const replyHint = StyleSheet.create({
  place: {
    position: 'absolute',
    start: 14,
    top: '50%',
    marginTop: -16,
    width: 32,
    height: 32,
    borderRadius: 10,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
