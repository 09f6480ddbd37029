/*
 * Shows a titled box on the welcome screen when the store holds a sign-out reason that has words
 * here, and nothing otherwise. The reason picks a pair of text keys from a table, and the pair is
 * translated during render.
 */
import { StyleSheet } from 'react-native';
import { t, type TextKey } from '@/i18n';
import { type SignOutReason, useStore } from '@/lib/store';
import { Txt } from '../kit';
import { radius, useTheme } from '../kit/look/theme';
import { Appear } from './Appear';

/**
 * Partial, as a reason may have no words: the notice then stays away. The values are keys, so that
 * translation waits for the render.
 */
const WORDS: Partial<Record<NonNullable<SignOutReason>, readonly [title: TextKey, text: TextKey]>> =
  {
    deleted: ['welcome.accountDeletedWelcome', 'welcome.allYourDataHasBeenDeletedFromWelcome'],
    new_device: [
      'welcome.yourAccountWasOpenedOnAnotherDeviceWelcome',
      'welcome.youCanUseYourAccountOnOneWelcome',
    ],
  };

/** Tells users why they were signed out. */
export function SignOutNotice() {
  const theme = useTheme();
  const reason = useStore(({ revokedReason }) => revokedReason);
  const words = reason && WORDS[reason];
  // Covers both no reason at all and a reason without an entry in WORDS.
  if (!words) return null;
  const [title, text] = words;
  return (
    <Appear style={[styles.box, { backgroundColor: theme.surface, borderColor: theme.line }]}>
      <Txt w="bold" size={14}>
        {t(title)}
      </Txt>
      <Txt dim={2} size={13}>
        {t(text)}
      </Txt>
    </Appear>
  );
}

const styles = StyleSheet.create({
  box: { borderWidth: 1, borderRadius: radius.m, padding: 12, marginBottom: 12 },
});
