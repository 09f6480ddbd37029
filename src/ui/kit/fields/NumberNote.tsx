import { t } from '@/i18n';
import { type NumberKind, plainNumber } from '@/i18n/typed-number';
import { useTheme } from '../look/theme';
import { Announced, type AnnouncedProps } from '../text/Announced';

interface NumberNoteProps extends Pick<AnnouncedProps, 'style'> {
  /** The text of the field above. */
  text: string;
  kind: NumberKind;
}

/** Says how to write a number that can be read in two ways. Until then it isn't accepted. */
export function NumberNote({ text, kind, style }: NumberNoteProps) {
  const theme = useTheme();
  const isClear = plainNumber(text, kind) !== null;
  return (
    <Announced size={13} color={theme.danger} style={style}>
      {isClear ? null : t(kind === 'dollars' ? 'common.whichAmount' : 'common.whichNumber')}
    </Announced>
  );
}
