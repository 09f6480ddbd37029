/*
 * Shows one group's storage cleanup as a fixed sequence: enter a date, count the files from before
 * it, type the group's name, confirm, then watch the totals grow. The state and the requests live
 * in `useCleanup`; the components here only draw what it returns and call its functions.
 * `Confirmation` appears once a count has found at least one file, and goes away when the hook
 * drops that count. `Progress` reads the phase and the totals, which outlive the confirmation, so
 * the result of a deletion stays on the screen.
 */
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { formatNumber, t, type TextKey } from '@/i18n';
import { useFeature } from '@/lib/features';
import {
  Announced,
  Button,
  FocusArea,
  LabelledInput,
  SafeKeyboardScrollView,
  Txt,
} from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { ExactNameField } from './ExactName';
import { Panel } from './Panel';
import { RetentionControl } from './RetentionControl';
import { bytesText, modeText } from './texts';
import { type CleanupOptions, type Phase, useCleanup } from './use-cleanup';

interface StorageReviewProps extends CleanupOptions {
  onClose: () => void;
}

/** One group's attachments: sets how long they are kept, and deletes old ones at once. */
export function StorageReview({ onClose, ...options }: StorageReviewProps) {
  const theme = useTheme();
  const cleanup = useCleanup(options);
  // `isBusy` covers both counting and deleting. It locks the retention control, the date and the
  // back button, so the inputs of a request stay put while it runs. The date is locked during the
  // confirmation too, since a new date would throw away the count being confirmed.
  const { preview, isBusy, isConfirming } = cleanup;
  const { group, mode } = options;
  // Without this feature the hook refuses deletion even if the mode is 'on', so the text below
  // says 'off' in that case. The modes 'dry' and 'off' are shown as they are.
  const hasOperations = useFeature('storage_v2_ops');
  return (
    <SafeKeyboardScrollView contentContainerStyle={styles.content}>
      <RetentionControl group={group} disabled={isBusy} />
      <Panel>
        <Txt w="bold" size={18} accessibilityRole="header">
          {t('storage.review')}
        </Txt>
        <Txt dim={2}>{modeText(mode === 'on' && !hasOperations ? 'off' : mode)}</Txt>
        <LabelledInput
          ltr
          label={t('storage.before')}
          placeholder={t('mute.datePattern')}
          maxLength={10}
          editable={!isBusy && !isConfirming}
          value={cleanup.date}
          onChangeText={cleanup.changeDate}
        />
        <Txt size={13} dim={3}>
          {t('storage.dateHint')}
        </Txt>
        <Button
          kind="secondary"
          title={t('storage.review')}
          loading={cleanup.phase === 'preview'}
          disabled={!cleanup.canPreview}
          onPress={cleanup.loadPreview}
        />
        <Announced>
          {preview &&
            t('storage.previewSummary', {
              count: formatNumber(preview.file_count),
              size: bytesText(preview.bytes),
            })}
        </Announced>
        <FocusArea style={styles.steps}>
          {cleanup.mayDelete && !!preview && preview.file_count > 0 && (
            <Confirmation cleanup={cleanup} />
          )}
          <Announced color={theme.danger}>{cleanup.message}</Announced>
          <Progress phase={cleanup.phase} totals={cleanup.totals} />
        </FocusArea>
      </Panel>
      <Button kind="ghost" title={t('common.back')} disabled={isBusy} onPress={onClose} />
    </SafeKeyboardScrollView>
  );
}

type Cleanup = ReturnType<typeof useCleanup>;

/** The confirmation of a deletion, for which the group's name must be typed. */
function Confirmation({ cleanup }: { cleanup: Cleanup }) {
  const theme = useTheme();
  // `isNamed` guards both steps: it enables the button that opens the confirmation and the one
  // that deletes. The name can't be edited while the confirmation is open; cancelling unlocks the
  // field and keeps what was typed.
  const { name, isNamed, isBusy, isConfirming, setConfirming } = cleanup;
  return (
    <>
      <Txt aria-hidden size={13} dim={2}>
        {t('storage.typeTitle')}
      </Txt>
      <ExactNameField
        label={t('storage.typeTitle')}
        value={name}
        editable={!isBusy && !isConfirming}
        onChangeText={cleanup.changeName}
      />
      {isConfirming ? (
        <>
          <Announced color={theme.danger}>{t('storage.confirmBody')}</Announced>
          <Button
            kind="secondary"
            title={t('common.cancel')}
            onPress={() => setConfirming(false)}
          />
          <Button
            kind="danger"
            title={t('storage.delete')}
            disabled={!isNamed}
            onPress={cleanup.purge}
          />
        </>
      ) : (
        <Button
          title={t('storage.reviewDeletion')}
          disabled={!isNamed}
          onPress={() => setConfirming(true)}
        />
      )}
    </>
  );
}

/**
 * Leaves out the two phases that have no text of their own, so a phase must be checked against
 * them before it is looked up here. A new kind of `Ending` doesn't compile until it has a text.
 */
const PHASES: Record<Exclude<Phase, 'idle' | 'preview'>, TextKey> = {
  running: 'storage.running',
  complete: 'storage.complete',
  partial: 'storage.partial',
  stalled: 'storage.stalled',
  paused: 'storage.paused',
  interrupted: 'storage.interrupted',
  dry: 'storage.modeDry',
};

/** The progress and result of the deletion. */
function Progress({ phase, totals }: Pick<Cleanup, 'phase' | 'totals'>) {
  const theme = useTheme();
  const { completed, pending } = totals;
  const isIdle = phase === 'idle' || phase === 'preview';
  // An idle phase can still have totals: if the server refuses a later batch for a known reason,
  // the phase returns to 'idle' after files were deleted. With 30 completed and 0 pending, the
  // counts stay visible without a heading.
  if (isIdle && completed === 0 && pending === 0) return null;
  return (
    <View accessibilityLiveRegion="polite" style={styles.progress}>
      {phase === 'running' && <ActivityIndicator color={theme.accent} />}
      {!isIdle && <Txt w="bold">{t(PHASES[phase])}</Txt>}
      <Txt>
        {t('storage.progress', {
          completed: formatNumber(completed),
          pending: formatNumber(pending),
        })}
      </Txt>
    </View>
  );
}

const styles = StyleSheet.create({
  content: { gap: 14, padding: 16 },
  steps: { gap: 10 },
  progress: { gap: 6, alignItems: 'flex-start' },
});
