/*
 * Subscribes to drops once per mount and passes the files to onFiles, with the drag state kept
 * here and the current props read through effect events, so that a changed prop needs no new
 * subscription.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import type { PickedFile } from '@/platform/document-picker';
import { watchDrops } from '@/platform/file-drop';
import { Icon, Txt } from '../../../kit';
import { useTheme } from '../../../kit/look/theme';

interface FileDropProps {
  enabled: boolean;
  onFiles: (files: PickedFile[]) => void;
}

/** Takes files dropped anywhere on the desktop window. Shows the target while they are dragged. */
export function FileDrop({ enabled, onFiles }: FileDropProps) {
  const theme = useTheme();
  const [isOver, setIsOver] = useState(false);
  // Evaluated when watchDrops asks, not when it subscribes: a plain closure in the effect below
  // would keep the first render's value of enabled.
  const isOpen = useEffectEvent(() => enabled);
  const onDrop = useEffectEvent(onFiles);
  useEffect(
    () =>
      watchDrops({
        isOpen: () => isOpen(),
        onHover: setIsOver,
        onDrop: (files) => onDrop(files),
      }),
    [],
  );
  // If enabled turns false during a drag, the target disappears although isOver is still true.
  if (!isOver || !enabled) return null;
  return (
    <View style={[styles.area, { borderColor: theme.accent, backgroundColor: theme.accentSoft }]}>
      <Icon name="doc" color={theme.accent} />
      <Txt w="bold" color={theme.accent} style={styles.text}>
        {t('chat.fileOrDocumentId')}
      </Txt>
    </View>
  );
}

const styles = StyleSheet.create({
  area: {
    minHeight: 72,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 10,
    margin: 8,
    padding: 12,
    borderWidth: 2,
    borderStyle: 'dashed',
    borderRadius: 16,
  },
  text: { flexShrink: 1 },
});
