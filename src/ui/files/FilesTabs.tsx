import { t, type TextKey } from '@/i18n';
import { Chip, ChipStrip } from '../kit';
import { type FilesTab, TABS } from './pages';

const NAMES: Record<FilesTab, TextKey> = {
  media: 'chat.files.photosAndVideos',
  docs: 'chat.files.filesId',
  voice: 'chat.files.audioId',
  links: 'chat.files.linksId',
  archived: 'chat.files.archivedId',
};

/** The kinds of files to choose from. */
export const FilesTabs = (props: { tab: FilesTab; choose: (tab: FilesTab) => void }) => (
  <ChipStrip accessibilityRole="radiogroup">
    {TABS.map((one) => (
      <Chip key={one} isOn={one === props.tab} onPress={() => props.choose(one)}>
        {t(NAMES[one])}
      </Chip>
    ))}
  </ChipStrip>
);
