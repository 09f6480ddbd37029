/** The layout of a bubble and its row, shared by messages and their sketches. */
import { StyleSheet } from 'react-native';
import { isRTL } from '@/i18n';
import { keptStyle } from '../kit/look/kept-styles';
import { boxCorners } from './message-parts';

/** Size of a sender's picture. */
export const FACE = 34;
/** Room at the sides of a text. */
export const SIDE = 11;
const EDGE = 8;

export const faceOf = keptStyle((size: number) => ({ width: size, minHeight: size }));
export const cornersOf = keptStyle(boxCorners);
export const fillOf = keptStyle((backgroundColor: string, paddingHorizontal: number) => ({
  backgroundColor,
  paddingHorizontal,
}));

// Bubbles are on the same side in every language, so the layout's mirroring is undone here.
export const frame = StyleSheet.create({
  row: { flexDirection: isRTL ? 'row-reverse' : 'row', alignItems: 'flex-end', gap: 6 },
  apart: { paddingTop: 7 },
  near: { paddingTop: 2 },
  atRight: { justifyContent: 'flex-end' },
  face: { [isRTL ? 'marginEnd' : 'marginStart']: EDGE, flexShrink: 0, justifyContent: 'flex-end' },
  column: { flexShrink: 1 },
  atEdge: { marginHorizontal: EDGE, maxWidth: '82%' },
  besideFace: { maxWidth: '76%' },
  box: { paddingTop: 6, paddingBottom: 5 },
  raised: { boxShadow: '0 1px 1.5px rgba(0,0,0,0.08)' },
});
