import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { formatNumber, t } from '@/i18n';
import { LRM } from '@/i18n/text';
import { type Dollars, readUsd, usdIn } from '@/lib/currency';
import { toast } from '@/lib/toast';
import { Button, Input, NumberNote, Sheet, SheetTitle, Txt, useChange } from '../kit';
import { submitAd } from './campaigns';
import { TargetChoice } from './TargetChoice';
import { viewsFor } from './views';

interface NewAdSheetProps {
  open: boolean;
  /** The price of 1,000 views; 0 while it is unknown. */
  perThousand: Dollars;
  onClose: () => void;
  reload: () => void;
}

interface Form {
  title: string;
  body: string;
  /** Dollars, as typed. */
  budget: string;
  chat: string | null;
}

const EMPTY: Form = { title: '', body: '', budget: '10', chat: null };
const LONGEST_BUDGET = 6;

/** The form of an advertisement. It keeps its content while the screen is mounted. */
export function NewAdSheet({ open, perThousand, onClose, reload }: NewAdSheetProps) {
  const [form, setForm] = useState(EMPTY);
  const [isSending, change] = useChange();
  const edit = (part: Partial<Form>) => setForm((old) => ({ ...old, ...part }));
  const { title, body, budget, chat } = form;
  const views = viewsFor(readUsd(budget), perThousand);

  const send = () => {
    if (chat === null) return toast(t('ads.chooseACommunityToPromote'), 'err');
    const ad = {
      title: title.trim(),
      body: body.trim(),
      budget_usd: usdIn(budget),
      chat,
    };
    void change(() => submitAd(ad), {
      inDoubt: onClose,
      done: (_, stays) => {
        edit({ title: '', body: '' });
        if (stays()) toast(t('ads.weReceivedYourAdWellReviewAndAds'));
        onClose();
        reload();
      },
    });
  };
  return (
    <Sheet
      keyboardAware
      open={open}
      locked={isSending}
      onClose={onClose}
      accessibilityLabel={t('ads.newAdAds')}
      bodyStyle={styles.body}
      footer={<Button title={t('ads.submitForReviewAds')} loading={isSending} onPress={send} />}
    >
      <SheetTitle>{t('ads.newAdAds')}</SheetTitle>
      <Input
        placeholder={t('ads.adTitleAds')}
        maxLength={60}
        value={title}
        onChangeText={(text) => edit({ title: text })}
      />
      <Input
        multiline
        placeholder={t('ads.shortDescriptionOptionalAds')}
        maxLength={200}
        value={body}
        onChangeText={(text) => edit({ body: text })}
      />
      <View style={styles.budget}>
        <Txt aria-hidden style={styles.label}>
          {t('ads.budgetInUsDollarsAds')}
        </Txt>
        <Input
          ltr
          dollars
          accessibilityLabel={t('ads.budgetInUsDollarsAds')}
          value={budget}
          onChangeText={(text) => edit({ budget: text.slice(0, LONGEST_BUDGET) })}
          style={styles.amount}
        />
      </View>
      <NumberNote text={budget} kind="dollars" />
      {views > 0 && (
        <Txt size={13.5} dim={2} accessibilityLiveRegion="polite">
          {`${t('ads.aboutAds')} ${LRM}${t('ads.reserveCost', { views: formatNumber(views) })}`}
        </Txt>
      )}
      <View style={styles.targets}>
        <TargetChoice chosen={chat} onChoose={(id) => edit({ chat: id })} />
      </View>
    </Sheet>
  );
}

const styles = StyleSheet.create({
  body: { gap: 12, paddingHorizontal: 16, paddingBottom: 16 },
  budget: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  label: { flex: 1, minWidth: 0 },
  amount: { width: 120 },
  /** Makes its rows as wide as the sheet. */
  targets: { marginHorizontal: -16 },
});
