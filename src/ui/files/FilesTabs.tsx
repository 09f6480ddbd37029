/*
 * Draws the strip of chips that switches between the kinds of files. It keeps no choice itself:
 * `tab` comes from the caller, and a press only reports the new one through `choose`.
 */
import { t, type TextKey } from '@/i18n';
import { Chip, ChipStrip, useChosenInSight } from '../kit';
import { type FilesTab, TABS } from './pages';

const NAMES: Record<FilesTab, TextKey> = {
  media: 'chat.files.photosAndVideos',
  docs: 'chat.files.filesId',
  voice: 'chat.files.audioId',
  links: 'chat.files.linksId',
  archived: 'chat.files.archivedId',
};

/** The kinds of files to choose from. */
export function FilesTabs({ tab, choose }: { tab: FilesTab; choose: (tab: FilesTab) => void }) {
  // Only the chosen chip reports its layout, which the hook needs to bring it into sight.
  const { strip, onChosenLayout } = useChosenInSight();
  return (
    <ChipStrip
      accessibilityRole="radiogroup"
      accessibilityLabel={t('chat.files.filesAndLinksId')}
      {...strip}
    >
      {TABS.map((one) => (
        <Chip
          key={one}
          isOn={one === tab}
          onPress={() => choose(one)}
          onLayout={one === tab ? onChosenLayout : undefined}
        >
          {t(NAMES[one])}
        </Chip>
      ))}
    </ChipStrip>
  );
}
