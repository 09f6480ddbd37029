import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { ratioToOne } from '@/i18n/format';
import { LRM } from '@/i18n/text';
import { ChipChoice, ChipStrip, Input, Txt } from '../kit';
import { useInterfaceScale, useTheme } from '../kit/look/theme';
import { RATIOS, ratioOf, type SignalForm } from './signal-form';

interface RatioChoiceProps {
  form: SignalForm;
  change: (part: Partial<SignalForm>) => void;
}

/** The reward for each 1 at risk: one of a few ratios, or a custom one. */
export function RatioChoice({ form, change }: RatioChoiceProps) {
  const theme = useTheme();
  const scale = useInterfaceScale();
  const { customRatio } = form;
  const isCustom = customRatio !== '';
  const ratio = ratioOf(form);
  return (
    <>
      <ChipStrip style={styles.wide}>
        <ChipChoice
          label={t('signal.riskToRewardRatioNew')}
          options={RATIOS.map((one) => [one, one === 0 ? t('signal.none') : ratioToOne(one)])}
          value={isCustom ? null : form.ratio}
          onChange={(one) => change({ ratio: one, customRatio: '' })}
        />
        <Input
          keyboardType="decimal-pad"
          placeholder={t('signal.customRatioNew')}
          accessibilityLabel={t('signal.customRatioField')}
          value={customRatio}
          onChangeText={(text) => change({ customRatio: text })}
          style={[
            styles.custom,
            { width: Math.ceil(104 * scale) },
            isCustom && { borderColor: theme.accent, backgroundColor: theme.accentSoft },
          ]}
        />
      </ChipStrip>
      <Txt size={12.5} dim={2}>
        {ratio === null
          ? t('signal.setTheTargetAndStopLossYourselfNew')
          : t('signal.whenYouSetTheFirstTargetTheNew', { LRM, ratio })}
      </Txt>
    </>
  );
}

const styles = StyleSheet.create({
  wide: { marginHorizontal: -16 },
  custom: { minHeight: 44, textAlign: 'center', fontSize: 14, paddingVertical: 6 },
});
