/*
 * Draws a chip that switches the composer's `askOn` flag and words itself after that flag. The
 * assistant first passes through `useSteadyBarUntilWriting`, and the chip draws what that returns,
 * which may lag behind the prop.
 */
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import type { AssistantRecord } from '@/lib/records';
import { GrowIn, leavesFocus, Press, Txt, underWhite } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { useSteadyBarUntilWriting } from '../steady-bars';
import { useIsCramped } from '../use-is-cramped';
import type { ComposerState } from './use-composer';

interface AssistantChipProps {
  /**
   * Null keeps the chip closed.
   */
  assistant: AssistantRecord | null;
  composer: ComposerState;
}

/** Turns the next text into a question to the chat's assistant. */
export function AssistantChip({ assistant: latest, composer }: AssistantChipProps) {
  const [assistant, isStill] = useSteadyBarUntilWriting(latest);
  const theme = useTheme();
  const isCramped = useIsCramped();
  const { askOn, setAskOn } = composer;
  // The chip's content is built even while closed, so a missing assistant needs a name too.
  const name = assistant?.name ?? '';
  // The key changes when an assistant appears or goes, which mounts `GrowIn` afresh; swapping one
  // assistant for another keeps it. In cramped space the chip stays open while `askOn` is set, so
  // that it can still be switched off.
  return (
    <GrowIn
      key={assistant === null ? 'none' : 'there'}
      isStill={isStill}
      isOpen={assistant !== null && (!isCramped || askOn)}
    >
      <Press
        accessibilityState={{ selected: askOn }}
        onPress={() => setAskOn(!askOn)}
        hitSlop={4}
        {...leavesFocus}
        style={[
          styles.chip,
          { backgroundColor: askOn ? underWhite(theme, theme.accent) : theme.accentSoft },
        ]}
      >
        <Txt size={13.5} w="bold" numberOfLines={1} color={askOn ? theme.accentInk : theme.accent}>
          {askOn ? t('chat.yourQuestionWillBeSentToId', { name }) : t('chat.askId', { name })}
        </Txt>
      </Press>
    </GrowIn>
  );
}

const styles = StyleSheet.create({
  chip: {
    alignSelf: 'flex-start',
    maxWidth: '100%',
    minHeight: 36,
    justifyContent: 'center',
    borderRadius: 18,
    marginTop: 8,
    marginHorizontal: 10,
    paddingHorizontal: 14,
  },
});
