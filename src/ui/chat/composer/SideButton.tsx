/*
 * Shows one of four actions as a round button and passes presses on, except one that comes too
 * soon after a press of another kind. The parent chooses the kind; this component only remembers
 * the last accepted press.
 */
import { useRef } from 'react';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { steadyNow } from '@/platform/time';
import { Icon, type IconName, leavesFocus, Press } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import type { SideButtonKind } from './rules';
import { useFieldHeight } from './TextField';

/**
 * Labels are functions, so that they are translated when the button renders, not when the module
 * loads.
 */
const KINDS: Record<SideButtonKind, { icon: IconName; label: () => string }> = {
  send: { icon: 'send', label: () => t('privateRequests.sendMessage') },
  save: { icon: 'check', label: () => t('chatErgonomics.done') },
  voice: { icon: 'mic', label: () => t('chat.voiceMessage') },
  camera: { icon: 'camera', label: () => t('chat.takeAPhotoId') },
};

interface SideButtonProps {
  kind: SideButtonKind;
  disabled: boolean;
  onPress: () => void;
  onLongPress?: () => void;
}

/** Ignores the second tap on Send, which would hit the microphone or camera that replaces it. */
const SECOND_TAP_MS = 350;

/** The round button beside the field. */
export function SideButton({ kind, onPress, ...rest }: SideButtonProps) {
  const theme = useTheme();
  const height = useFieldHeight();
  const { icon, label } = KINDS[kind];
  // A ref, since remembering a press needn't render anything.
  const last = useRef({ kind, at: 0 });
  const press = () => {
    const now = steadyNow();
    // After Send at 1000 ms, a tap on the camera at 1200 is dropped and one at 1400 counts.
    // Dropped taps aren't recorded, so they don't prolong the wait. Repeated presses of the same
    // kind pass.
    if (kind !== last.current.kind && now - last.current.at < SECOND_TAP_MS) return;
    last.current = { kind, at: now };
    onPress();
  };
  return (
    <Press
      {...rest}
      {...leavesFocus}
      onPress={press}
      accessibilityLabel={label()}
      style={[styles.round, { backgroundColor: theme.send, marginVertical: (height - 48) / 2 }]}
    >
      <Icon name={icon} color="#fff" />
    </Press>
  );
}

const styles = StyleSheet.create({
  round: {
    width: 48,
    height: 48,
    borderRadius: 24,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
