/*
 * Offers two switches that save as soon as they are moved. A change is shown first, through
 * `onChange`, and then sent; if that fails, the old values are put back and the settings reloaded.
 * The second switch shows only in the mode for subscribers.
 */
import { formatNumber, t } from '@/i18n';
import { LRM } from '@/i18n/text';
import { errText } from '@/lib/error-texts';
import type { AccessSettingsRecord } from '@/lib/records';
import { toast } from '@/lib/toast';
import { Row, Section, Switch, useChange } from '../../kit';
import { saveAccess } from './access-calls';

interface EntranceProps {
  chatId: string;
  access: AccessSettingsRecord;
  /** Shows a change before it is saved. */
  onChange: (change: Partial<AccessSettingsRecord>) => void;
  reload: () => void;
}

/** Sets who may join: everybody, or only people who pay. */
export function Entrance({ chatId, access, onChange, reload }: EntranceProps) {
  const { mode, fallback, subscribers } = access;
  const [isSaving, change] = useChange();
  // Sends both settings each time, with the changed one laid over the current ones. With mode
  // 'open' and fallback 'request', turning on the first switch sends 'subscribers' and 'request',
  // so the hidden choice is kept.
  const save = (next: Partial<Pick<AccessSettingsRecord, 'mode' | 'fallback'>>) => {
    // A second change during a save would take its values for undoing from a state that the server
    // hasn't confirmed.
    if (isSaving) return;
    onChange(next);
    void change(() => saveAccess(chatId, { mode, fallback, ...next }), {
      failed: (error) => {
        toast(errText(error), 'err');
        // These are still the values from before the change, since this function belongs to the
        // render in which the switch was moved.
        onChange({ mode, fallback });
        reload();
      },
    });
  };
  const count = t(
    subscribers === 1 ? 'chat.access.oneActiveSubscriber' : 'chat.access.activeSubscriberCount',
    { count: formatNumber(subscribers) },
  );
  return (
    <Section>
      <Row
        title={t('chat.access.subscribersOnlyId')}
        sub={LRM + count}
        right={
          <Switch
            value={mode === 'subscribers'}
            disabled={isSaving}
            onValueChange={(isOn) => save({ mode: isOn ? 'subscribers' : 'open' })}
          />
        }
      />
      {mode === 'subscribers' && (
        <Row
          title={t('chat.access.allowNonSubscribersToRequestToJoinId')}
          sub={t('chat.access.youllGetTheRequestToReviewId')}
          right={
            <Switch
              value={fallback === 'request'}
              disabled={isSaving}
              onValueChange={(isOn) => save({ fallback: isOn ? 'request' : 'deny' })}
            />
          }
        />
      )}
    </Section>
  );
}
