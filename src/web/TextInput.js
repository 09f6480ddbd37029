/** The alignment of input fields is physical on phones, so the exchange of left and right is undone for them. */
import { forwardRef } from 'react';
import { StyleSheet } from 'react-native';
import Original from 'react-native-web/dist/exports/TextInput';
import I18nManager from './I18nManager'; // by path: files in this folder get the originals

/** As it is called on phones. */
Original.State.currentlyFocusedInput = () => Original.State.currentlyFocusedField();

const Physical = forwardRef(function TextInput({ style, ...props }, ref) {
  const textAlign = { left: 'right', right: 'left' }[StyleSheet.flatten(style)?.textAlign];
  return <Original {...props} ref={ref} style={textAlign ? [style, { textAlign }] : style} />;
});
Physical.State = Original.State; // not Object.assign: it would bring back the original's render

export default I18nManager.isRTL ? Physical : Original;
