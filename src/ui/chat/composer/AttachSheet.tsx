/*
 * Shows a bottom sheet with a strip of tabs: one for the gallery, if it has items, and one for
 * each action. The chosen tab decides the body, which is either the gallery's tiles or a panel
 * with a single button. Tiles and buttons go through `closeThen`, which gets both `onClose` and
 * the item's `run`. The content is mounted only while the sheet is open, so each opening starts
 * again from the first tab.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import {
  Button,
  ChipStrip,
  closeThen,
  Icon,
  type IconName,
  legible,
  Press,
  Sheet,
  Txt,
} from '../../kit';
import { useTheme } from '../../kit/look/theme';

export interface AttachItem {
  /**
   * Serves as React key and, for actions, as the tab's identity. An action must not use 'gallery',
   * or its panel would replace the tiles.
   */
  id: string;
  icon: IconName;
  title: string;
  run: () => void;
}

export interface AttachAction extends AttachItem {
  /**
   * Names the tab, while `title` labels the button in the panel.
   */
  tabLabel: string;
}

interface AttachSheetProps {
  open: boolean;
  onClose: () => void;
  /**
   * If empty, the gallery has no tab, and `galleryHint` isn't shown either.
   */
  gallery: readonly AttachItem[];
  /** Stands below the gallery. */
  galleryHint?: ReactNode;
  actions: readonly AttachAction[];
}

/** Offers everything that can be sent besides text. An action runs after the sheet closes. */
export function AttachSheet({ open, ...rest }: AttachSheetProps) {
  // Unmounting on close drops the chosen tab and the risen state, so neither needs a reset.
  return open ? <AttachSheetContent {...rest} /> : null;
}

function AttachSheetContent({
  onClose,
  gallery,
  galleryHint,
  actions,
}: Omit<AttachSheetProps, 'open'>) {
  // False for the first render, so the sheet is mounted closed and opens from the next animation
  // frame.
  const [isRisen, setIsRisen] = useState(false);
  // May name a tab that doesn't exist, as when the gallery is empty; `selected` below settles
  // that.
  const [chosen, setChosen] = useState('gallery');
  useEffect(() => {
    Keyboard.dismiss(); // first, or keyboard and sheet would move at once
    const frame = requestAnimationFrame(() => setIsRisen(true));
    // Without this, a sheet unmounted before the frame would still have its state set.
    return () => cancelAnimationFrame(frame);
  }, []);

  // The gallery comes first, so it leads the strip whenever it has items.
  const tabs = [
    ...(gallery.length > 0
      ? [{ id: 'gallery', icon: 'image' as const, tabLabel: t('attachments.gallery') }]
      : []),
    ...actions,
  ];
  // Falls back to the first tab. With an empty gallery and actions 'a' and 'b', 'gallery' isn't
  // found and 'a' is selected. With no tabs at all this is undefined: the footer is left out and
  // the body says that nothing is available.
  const selected = tabs.find(({ id }) => id === chosen) ?? tabs[0];
  // Undefined for the gallery tab, which is how the body tells tiles from a panel.
  const action = actions.find(({ id }) => id === selected?.id);
  // Returns a press handler; nothing closes or runs until it is called.
  const start = (run: () => void) => () => closeThen(onClose, run);

  return (
    <Sheet
      open={isRisen}
      onClose={onClose}
      accessibilityLabel={t('chatErgonomics.sendMedia')}
      bodyStyle={styles.body}
      footer={
        selected && (
          <Tabs tabs={tabs} selected={selected.id} onSelect={(id: string) => setChosen(id)} />
        )
      }
    >
      {action ? (
        <ActionPanel {...action} onPress={start(action.run)} />
      ) : selected ? (
        <>
          <View style={styles.tiles}>
            {gallery.map(({ id, run, ...tile }) => (
              <Tile key={id} {...tile} onPress={start(run)} />
            ))}
          </View>
          {galleryHint}
        </>
      ) : (
        <Txt dim={2} center>
          {t('attachments.unavailable')}
        </Txt>
      )}
    </Sheet>
  );
}

/**
 * Here `onPress` already includes closing the sheet, so tiles and panels needn't know about it.
 */
type Pressable = Pick<AttachItem, 'icon' | 'title'> & { onPress: () => void };

function Tile({ icon, title, onPress }: Pressable) {
  const theme = useTheme();
  return (
    <Press
      accessibilityLabel={title}
      onPress={onPress}
      style={[styles.tile, { backgroundColor: theme.surface2 }]}
    >
      <Icon name={icon} size={34} color={theme.accent} />
      <Txt w="bold" size={13.5} center>
        {title}
      </Txt>
    </Press>
  );
}

function ActionPanel({ icon, title, onPress }: Pressable) {
  const theme = useTheme();
  return (
    <View style={[styles.panel, { backgroundColor: theme.surface2 }]}>
      <Icon name={icon} size={34} color={theme.accent} />
      <Button title={title} onPress={onPress} style={styles.button} />
    </View>
  );
}

interface TabsProps {
  tabs: readonly Pick<AttachAction, 'id' | 'icon' | 'tabLabel'>[];
  selected: string;
  onSelect: (id: string) => void;
}

function Tabs({ tabs, selected, onSelect }: TabsProps) {
  const theme = useTheme();
  // The selected tab's colour is worked out against `accentSoft`, the background which that tab
  // gets below.
  const chosen = legible(theme.accent, theme.accentSoft);
  return (
    <ChipStrip
      accessibilityRole="tablist"
      fadeColor={theme.surface}
      style={styles.strip}
      contentContainerStyle={styles.tabs}
    >
      {tabs.map(({ id, icon, tabLabel }) => {
        // Selection swaps the surfaces: the tab takes the soft accent and its circle the plain
        // surface, so the circle still stands out.
        const isSelected = id === selected;
        const color = isSelected ? chosen : theme.ink2;
        return (
          <Press
            key={id}
            haptic={false}
            accessibilityRole="tab"
            accessibilityState={{ selected: isSelected }}
            accessibilityLabel={tabLabel}
            onPress={() => onSelect(id)}
            style={[styles.tab, isSelected && { backgroundColor: theme.accentSoft }]}
          >
            <View
              style={[
                styles.circle,
                { backgroundColor: isSelected ? theme.surface : theme.surface2 },
              ]}
            >
              <Icon name={icon} size={20} color={color} />
            </View>
            <Txt
              size={12.5}
              w={isSelected ? 'bold' : 'regular'}
              color={color}
              center
              numberOfLines={2}
            >
              {tabLabel}
            </Txt>
          </Press>
        );
      })}
    </ChipStrip>
  );
}

/**
 * The tiles' `maxWidth` keeps one or two from stretching over the whole row. In a row 328 wide,
 * three tiles share (328 - 20) / 3, about 102.7 each, while a lone tile stops at 32%, about 105.
 */
const styles = StyleSheet.create({
  body: {
    minHeight: 154,
    justifyContent: 'center',
    gap: 8,
    paddingHorizontal: 16,
    paddingTop: 8,
    paddingBottom: 16,
  },
  tiles: { flexDirection: 'row', gap: 10 },
  tile: {
    flex: 1,
    maxWidth: '32%',
    minHeight: 112,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    padding: 8,
    borderRadius: 14,
  },
  panel: { alignItems: 'center', gap: 14, padding: 16, borderRadius: 14 },
  button: { alignSelf: 'stretch' },
  strip: { marginHorizontal: -16 }, // tabs scroll to the sheet's edge, beyond its padding
  tabs: { gap: 4, paddingHorizontal: 16, paddingVertical: 0, alignItems: 'stretch' },
  tab: {
    minWidth: 62,
    maxWidth: 128,
    minHeight: 62,
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 8,
    paddingVertical: 6,
    borderRadius: 14,
  },
  circle: {
    width: 32,
    height: 32,
    borderRadius: 16,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
