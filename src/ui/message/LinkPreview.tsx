/*
 * Shows a card for a web address and opens the page on a press. The state starts from a preview
 * that is already known, and an effect then asks for it to be loaded and stores the answer
 * together with its address. Rendering compares that address with the current one, so a preview is
 * not drawn for another link when the component gets a new `url`.
 */
import { Image } from 'expo-image';
import { memo, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { contentFlow, direction } from '@/i18n';
import { isPage, openPage } from '@/lib/share/open-page';
import { Press, Txt } from '../kit';
import { useTheme } from '../kit/look/theme';
import { knownPreview, loadPreview } from './link-preview';

export { firstUrl } from './text-links';

/** The preview of a message's first link; nothing until it is loaded. */
export const LinkPreview = memo(function LinkPreview({
  url,
  mine,
}: {
  url: string;
  mine: boolean;
}) {
  const theme = useTheme();
  // The address is stored beside the preview because state outlives a change of props: the preview
  // alone would not tell which link it belongs to.
  const [loaded, setLoaded] = useState({ url, preview: knownPreview(url) });
  useEffect(() => {
    // Each run of the effect has its own flag. An answer that arrives after the link changed or
    // the card was removed finds it false and is dropped, so a slow old load can't replace a newer
    // one.
    let isShown = true;
    // When the answer is the very object already held, the updater returns the old state, and
    // React has nothing to draw again.
    void loadPreview(url).then((preview) => {
      if (isShown)
        setLoaded((held) =>
          held.url === url && held.preview === preview ? held : { url, preview },
        );
    });
    return () => {
      isShown = false;
    };
  }, [url]);

  // Covers the renders between a change of link and its answer. If the state still holds link A
  // while `url` is B, this looks up B instead of showing A's card.
  const preview = loaded.url === url ? loaded.preview : knownPreview(url);
  if (!preview) return null;
  const { site, title, desc, image } = preview;
  const color = mine ? theme.mineLink : theme.accent;
  const ink = mine ? theme.mineInk : theme.ink;
  // Compares the title's direction with that of the interface. A Hebrew title in an English
  // interface turns the row round, which puts the coloured bar on the right, and moves the site's
  // name to the other end.
  const isOpposite = contentFlow(title ?? '') !== direction;
  // A page may state an address of its own.
  const open = () => openPage(preview.url && isPage(preview.url) ? preview.url : url);
  return (
    <Press
      haptic={false}
      accessibilityRole="link"
      onPress={open}
      style={[styles.card, isOpposite && styles.turned]}
    >
      <View style={[styles.bar, { backgroundColor: color }]} />
      <View style={styles.texts}>
        {!!site && (
          <Txt
            w="bold"
            size={13}
            color={color}
            numberOfLines={1}
            style={[styles.site, isOpposite && styles.atEnd]}
          >
            {site}
          </Txt>
        )}
        <Txt w="bold" size={13.5} color={ink} numberOfLines={2} textFlow="content">
          {title}
        </Txt>
        {!!desc && (
          <Txt size={12.5} color={ink} style={styles.dim} numberOfLines={3} textFlow="content">
            {desc}
          </Txt>
        )}
        {!!image && (
          <Image
            source={{ uri: image }}
            contentFit="cover"
            cachePolicy="memory-disk"
            accessible={false}
            accessibilityLabel=""
            style={styles.image}
          />
        )}
      </View>
    </Press>
  );
});

const styles = StyleSheet.create({
  card: { flexDirection: 'row', gap: 8, marginTop: 6, borderRadius: 6, overflow: 'hidden' },
  /** A page in a language that reads the other way. */
  turned: { flexDirection: 'row-reverse' },
  atEnd: { alignSelf: 'flex-end' },
  bar: { width: 3, borderRadius: 2 },
  texts: { flex: 1, paddingVertical: 2 },
  site: { paddingHorizontal: 0 },
  dim: { opacity: 0.75 },
  image: { width: '100%', aspectRatio: 1.91, borderRadius: 8, marginTop: 6 },
});
