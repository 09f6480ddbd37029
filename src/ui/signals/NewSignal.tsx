import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { LONGEST_NOTE, LONGEST_SYMBOL, symbolIn } from '@/lib/signal';
import { cardForm } from '../common/card-form';
import { CardScreen } from '../common/CardScreen';
import { Caption, ChipChoice, ChipStrip, Input, NumberNote } from '../kit';
import { radius, useTheme } from '../kit/look/theme';
import { NO_PRICE } from './LevelField';
import { LevelFields } from './LevelFields';
import { RatioChoice } from './RatioChoice';
import { SideChoice } from './SideChoice';
import { EMPTY_SIGNAL, inputOf, outcomeOf, postSignal, SYMBOLS } from './signal-form';
import { SignalCard } from './SignalCard';

const useSignalForm = cardForm({ kind: 'signal', empty: EMPTY_SIGNAL, inputOf, send: postSignal });

/** The form for a new trading signal. */
export function NewSignal({ chatId }: { chatId: string }) {
  const theme = useTheme();
  const { form, change, isPosting, post } = useSignalForm(chatId);
  const outcome = outcomeOf(form);
  const { signal } = outcome;

  return (
    <CardScreen
      title={t('signal.newSignalNew')}
      problem={outcome.signal === null ? t(outcome.problem) : null}
      postTitle={t('signal.postSignalNew')}
      isReady={signal !== null}
      isPosting={isPosting}
      onPost={post}
    >
      <Caption>{t('signal.assetNew')}</Caption>
      <Input
        ltr
        autoCapitalize="characters"
        autoCorrect={false}
        maxLength={LONGEST_SYMBOL}
        placeholder={t('signal.assetSymbolEGXauusdNew')}
        value={form.symbol}
        onChangeText={(text) => change({ symbol: symbolIn(text) })}
      />
      <ChipStrip style={styles.wide}>
        <ChipChoice
          label={t('signal.assetNew')}
          options={SYMBOLS.map((symbol) => [symbol, symbol])}
          value={form.symbol}
          onChange={(symbol) => change({ symbol })}
        />
      </ChipStrip>

      <Caption>{t('signal.directionNew')}</Caption>
      <SideChoice side={form.side} onChange={(side) => change({ side })} />

      <Caption>{t('signal.entryPriceNew')}</Caption>
      <Input
        ltr
        keyboardType="decimal-pad"
        accessibilityLabel={t('signal.entryPriceNew')}
        placeholder={NO_PRICE}
        value={form.entry}
        onChangeText={(entry) => change({ entry })}
      />
      <NumberNote text={form.entry} kind="exact" />
      <ChipChoice
        label={t('signal.entryPriceNew')}
        options={[
          ['market', t('signal.marketEntryNew')],
          ['limit', t('signal.pendingOrderNew')],
        ]}
        value={form.order}
        onChange={(order) => change({ order })}
      />

      <Caption>{t('signal.riskToRewardRatioNew')}</Caption>
      <RatioChoice form={form} change={change} />

      <LevelFields form={form} signal={signal} change={change} />

      <Caption>{t('admin.noteOptionalMoney')}</Caption>
      <Input
        multiline
        maxLength={LONGEST_NOTE}
        placeholder={t('signal.eGEnterInTwoStagesNew')}
        value={form.note}
        onChangeText={(note) => change({ note })}
      />

      {signal && (
        <>
          <Caption>{t('signal.previewForMembersNew')}</Caption>
          <View
            style={[styles.preview, { borderColor: theme.line, backgroundColor: theme.surface }]}
          >
            <SignalCard s={signal} preview />
          </View>
        </>
      )}
    </CardScreen>
  );
}

const styles = StyleSheet.create({
  wide: { marginHorizontal: -16 },
  preview: { borderWidth: 1, borderRadius: radius.l, padding: 12, alignItems: 'flex-start' },
});
