/*
 * Shows a small button for one device class, which turns into a form for a reason once that class
 * is the open one. The state lives in the form object that the parent passes in, so this component
 * keeps none itself.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { deviceClassLabel } from '@/lib/device-link';
import type { DeviceClass } from '@/lib/records';
import { Button, ButtonPair, Input } from '../../kit';
import type { ChangeForm } from './use-change-form';

/**
 * Limits the text as typed. Spaces at both ends count here, though they are trimmed before
 * sending.
 */
const LONGEST_REASON = 500;

interface DeviceChangeProps {
  deviceClass: DeviceClass;
  /**
   * The same object goes to each class on the screen, so opening the form for one class closes it
   * for another and drops the reason typed there.
   */
  form: ChangeForm;
}

/** Asks for permission to change a linked device. */
export function DeviceChange({ deviceClass, form }: DeviceChangeProps) {
  // While a request is being sent, the buttons of the other classes are disabled too, because
  // `isSending` belongs to the shared form.
  if (form.deviceClass !== deviceClass) {
    return (
      <View style={styles.change}>
        <Button
          small
          kind="secondary"
          title={t('deviceLink.change')}
          about={deviceClassLabel(deviceClass)}
          disabled={form.isSending}
          onPress={() => form.open(deviceClass)}
        />
      </View>
    );
  }
  return (
    <View style={styles.form}>
      <Input
        multiline
        autoFocus
        maxLength={LONGEST_REASON}
        placeholder={t('deviceLink.reason')}
        value={form.reason}
        onChangeText={form.write}
      />
      <ButtonPair>
        <Button
          title={t('deviceLink.send')}
          loading={form.isSending}
          disabled={form.reason.trim() === ''}
          onPress={form.send}
        />
        <Button
          kind="ghost"
          title={t('security.cancel')}
          disabled={form.isSending}
          onPress={form.close}
        />
      </ButtonPair>
    </View>
  );
}

const styles = StyleSheet.create({
  change: { alignItems: 'flex-start', marginTop: 8 },
  form: { gap: 10, marginTop: 8 },
});
