/*
 * Edits the platform's price list as one form. The loaded list and the typed texts are kept apart
 * and merged by formOf at each render, so a reload can bring in new prices without wiping what is
 * being typed. Saving fetches the list again, applies the typed changes to it and sends it back
 * whole; the answer is then shown and the typed texts are dropped.
 */
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { dateTime } from '@/i18n/format';
import { ask } from '@/lib/ask';
import { insist } from '@/lib/carry-out';
import { clearPricing } from '@/lib/pricing';
import { toast } from '@/lib/toast';
import { dateNow } from '@/platform/time';
import { ConsolePage } from '../../common/ConsolePage';
import {
  Button,
  Caption,
  Input,
  isInterrupted,
  NumberNote,
  SafeKeyboardScrollView,
  ScreenAwaited,
  Txt,
  useChange,
  useFailureNotice,
  useLoad,
  useScreenFocus,
} from '../../kit';
import { refused } from '../decided';
import { formOf, isUnclear, NUMBERS, pricingOf, type TypedPricing } from './form';
import { MethodCard } from './MethodCard';

/** The platform's prices, fees and limits. */
export const AdminPricing = () => (
  <ConsolePage title={t('settings.pricingSettings')}>
    <Pricing />
  </ConsolePage>
);

/** The price list is saved whole. Loads it first, to keep what other staff have changed. */
async function savePricing(typed: TypedPricing | null) {
  // Only the fields in typed are overwritten. If a colleague raised one price while this form was
  // open and another was typed here, the list that is sent has both.
  const { pricing } = await ask('GET /admin/pricing');
  return ask('PUT /admin/pricing', { body: pricingOf(typed, pricing) });
}

function Pricing() {
  /** What was typed over the loaded values; null if nothing was. */
  const [typed, setTyped] = useState<TypedPricing | null>(null);
  const isInFront = useScreenFocus();
  // Set when the user goes to another screen, read by the next load. It is a ref because setting
  // it needs no new render.
  const hasLeft = useRef(false);
  // A loss of focus during which isInterrupted() is true doesn't count as leaving, so the edits
  // survive it.
  useEffect(() => {
    if (!isInFront && !isInterrupted()) hasLeft.current = true;
  }, [isInFront]);
  // Here typed is the value from the render that made this function. Each edit sets a new object,
  // so after an edit during the request the two are no longer the same and the edit is kept.
  const load = async () => {
    const answer = await ask('GET /admin/pricing');
    // Discards earlier edits when the user comes back, but not those typed while this was loading.
    if (hasLeft.current) setTyped((now) => (now === typed ? null : now));
    // Reset only after an answer: if the request throws, the flag stays set and a later load still
    // discards the old edits.
    hasLeft.current = false;
    return answer;
  };
  const { loaded, reload, show } = useLoad('pricing', load, { untilDenied: true });
  const [isSaving, change] = useChange();
  useFailureNotice(loaded);
  if (loaded.kind !== 'ready') return <ScreenAwaited loaded={loaded} retry={reload} />;

  const { pricing, updated_at: changedAt } = loaded.value;
  const form = formOf(pricing, typed);
  // The base for the next edit. The setters below copy it, so earlier edits of other fields stay.
  const before = typed ?? { numbers: {}, methods: {} };
  // A number that can be read in two ways stops the save before anything is sent.
  const save = () => {
    if (isUnclear(form)) return toast(t('common.whichNumber'), 'err');
    void change(() => insist(() => savePricing(typed)), {
      done: (saved, stays) => {
        // Without this, clearing typed would bring the old prices back into the fields. The time
        // is taken on this device and stands until the next load.
        show({ pricing: saved.pricing, updated_at: dateNow() });
        setTyped(null);
        clearPricing();
        if (stays()) toast(t('admin.pricingSavedPricing'));
      },
      failed: refused(reload),
    });
  };
  return (
    <SafeKeyboardScrollView contentContainerStyle={styles.form}>
      {NUMBERS.map(({ key, label, hint, heading }) => (
        <View key={key} style={styles.field}>
          {heading && <Heading>{t(heading)}</Heading>}
          <Caption ofField>{t(label)}</Caption>
          <Input
            ltr
            keyboardType="decimal-pad"
            accessibilityLabel={t(label)}
            accessibilityHint={hint && t(hint)}
            editable={!isSaving}
            value={form.numbers[key]}
            onChangeText={(text) =>
              setTyped({ ...before, numbers: { ...before.numbers, [key]: text } })
            }
          />
          <NumberNote text={form.numbers[key]} kind="exact" />
          {hint && (
            <Txt size={13} dim={3}>
              {t(hint)}
            </Txt>
          )}
        </View>
      ))}
      <View style={styles.field}>
        <Heading>{t('admin.withdrawalMethodsPricing')}</Heading>
        <Txt size={13} dim={3}>
          {t('admin.theCommunityOwnerPaysTheFeeWhichPricing')}
        </Txt>
      </View>
      {form.methods.map((method) => (
        <MethodCard
          key={method.key}
          method={method}
          isDisabled={isSaving}
          onChange={(part) =>
            setTyped({
              ...before,
              methods: {
                ...before.methods,
                [method.key]: { ...before.methods[method.key], ...part },
              },
            })
          }
        />
      ))}
      <Button title={t('admin.savePricingPricing')} loading={isSaving} onPress={save} />
      <Txt size={13} dim={3} center>
        {typeof changedAt === 'number'
          ? t('admin.lastUpdatedPricing', {
              arg1: dateTime(changedAt, { dateStyle: 'medium', timeStyle: 'short' }),
            })
          : t('admin.defaultPricesHaventBeenChangedYetPricing')}
      </Txt>
    </SafeKeyboardScrollView>
  );
}

const Heading = ({ children }: { children: string }) => (
  <Txt w="bold" size={18} accessibilityRole="header" style={styles.heading}>
    {children}
  </Txt>
);

const styles = StyleSheet.create({
  form: { gap: 18, padding: 16 },
  field: { gap: 6 },
  heading: { marginTop: 10, marginBottom: 6 },
});
