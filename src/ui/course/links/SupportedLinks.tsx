/*
 * Lists the accepted kinds of links in a titled box, each as a bold name with a help text.
 */
import { View } from 'react-native';
import { t, type TextKey } from '@/i18n';
import { Txt } from '../../kit';
import { Box } from '../manage/Box';

/**
 * `satisfies` checks every pair against `TextKey`. The name also serves as the React key, so it
 * must not occur twice.
 */
const KINDS = [
  ['course.links.mp4', 'course.links.mp4Help'],
  ['course.links.hls', 'course.links.hlsHelp'],
  ['course.links.youtube', 'course.links.youtubeHelp'],
  ['course.links.vimeo', 'course.links.vimeoHelp'],
] satisfies [name: TextKey, help: TextKey][];

/** The sites whose links can be added. */
export const SupportedLinks = () => (
  <Box title={t('course.links.supported')}>
    {KINDS.map(([name, help]) => (
      <View key={name}>
        <Txt w="bold">{t(name)}</Txt>
        <Txt size={13} dim={2}>
          {t(help)}
        </Txt>
      </View>
    ))}
  </Box>
);
