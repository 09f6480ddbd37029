/*
 * Shows a link as a QR code on a white card, with buttons to copy and share it and the plain
 * address below. The incoming `url` first passes through `qrLink`; without a result the screen
 * shows a dead-link notice instead of a code.
 */
import { useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { Path, Rect, Svg } from 'react-native-svg';
import { t } from '@/i18n';
import { copyLink, shareLink } from '@/lib/share/links';
import { DeadLink } from '../common/DeadLink';
import { type QrLink, qrLink } from '../common/open-qr';
import {
  Button,
  columns,
  Header,
  legible,
  ResponsiveRow,
  SafeScrollView,
  Screen,
  Txt,
} from '../kit';
import { BRAND } from '../kit/look/theme';
import { qrCode } from './code';

/** A link for somebody nearby to scan. */
export function QrScreen({ url = '' }: { url?: string }) {
  // The initialiser runs on the first render only, so a later change of `url` doesn't alter the
  // code on a mounted screen.
  const [link] = useState(() => qrLink(url));
  return (
    <Screen>
      <Header title={t('chat.paid.qrCodeId')} />
      {link ? <LinkCode {...link} /> : <DeadLink title={t('i.invalidLinkToken')} />}
    </Screen>
  );
}

const LinkCode = ({ url, title, sub }: QrLink) => (
  <SafeScrollView contentContainerStyle={styles.content}>
    <View style={styles.card}>
      <Code text={url} />
      {title ? (
        <Txt w="bold" size={19} center numberOfLines={4} color={INK} style={styles.title}>
          {title}
        </Txt>
      ) : null}
      {sub ? (
        <Txt size={14} center color={legible(BRAND.colors.accent, WHITE)} style={styles.text}>
          {sub}
        </Txt>
      ) : null}
    </View>
    <Txt dim={2} center>
      {t('qr.anyoneCanScanTheCodeWithTheirPhone')}
    </Txt>
    <ResponsiveRow style={columns.panel}>
      <Button
        kind="secondary"
        icon="copy"
        title={t('chat.paid.copyLinkId')}
        onPress={() => void copyLink(url)}
        style={styles.button}
      />
      <Button
        icon="share"
        title={t('chat.shareId')}
        onPress={() => void shareLink(url)}
        style={styles.button}
      />
    </ResponsiveRow>
    <Txt size={12.5} dim={3} center selectable style={styles.text}>
      {url}
    </Txt>
  </SafeScrollView>
);

/** White in every theme: scanners look for dark squares on a light ground. */
const WHITE = '#FFFFFF';
/**
 * Fixed like the card's white, because a theme's own text colour could be too light on it.
 */
const INK = '#16202A';

const LARGEST = 300;
/**
 * Covers the paddings on both sides, 2 × 16 of the content and 2 × 22 of the card, which make 76,
 * and leaves 20 spare. A window 360 wide gives a code of 264; from 396 on it stays at 300.
 */
const BESIDE = 96;

function Code({ text }: { text: string }) {
  const { width } = useWindowDimensions();
  // Null for a text that is too long: only the picture is left out, and the buttons and the
  // address remain.
  const code = qrCode(text);
  if (!code) return null;
  // The `viewBox` counts in squares, so the path scales by itself: with 25 squares a side and a
  // length of 300, each square is 12 wide.
  const length = Math.min(width - BESIDE, LARGEST);
  return (
    <View accessible accessibilityRole="image" accessibilityLabel={t('chat.paid.qrCodeId')}>
      <Svg width={length} height={length} viewBox={`0 0 ${code.side} ${code.side}`}>
        <Rect width={code.side} height={code.side} fill={WHITE} />
        <Path d={code.path} fill={BRAND.colors.accent} />
      </Svg>
    </View>
  );
}

const styles = StyleSheet.create({
  content: { flexGrow: 1, justifyContent: 'center', alignItems: 'center', gap: 18, padding: 16 },
  card: {
    maxWidth: '100%',
    alignItems: 'center',
    padding: 22,
    borderRadius: 24,
    backgroundColor: WHITE,
    boxShadow: '0 4px 18px rgba(0, 0, 0, 0.12)',
  },
  title: { maxWidth: '100%', marginTop: 14 },
  text: { maxWidth: '100%' },
  button: { flexGrow: 1 },
});
