/*
 * Holds one form for both kinds of source, sends it and hands the answer to the caller. The kind
 * decides which fields show and which body is built. The typed values are state of this component
 * and not of the sheet, which is why they outlast closing it. While the request runs, the sheet is
 * locked and the button shows that it is loading.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import type { AccessSourceRecord, NewSourceAnswer } from '@/lib/records';
import { Button, LabelledInput, Sheet, SheetTitle, useChange } from '../../kit';
import { addSource, type NewSource } from './access-calls';

interface AddSourceSheetProps {
  chatId: string;
  /** The kind of source to add. Null closes the sheet. */
  kind: NewSource['kind'] | null;
  onClose: () => void;
  onAdded: (answer: NewSourceAnswer | AccessSourceRecord) => void;
}

/**
 * `first` is the field that both kinds need: the signing key for a shop, the address for a lookup.
 * The other two belong to shops.
 */
const EMPTY = { first: '', products: '', days: '' };

/** Keeps the typed values when it is closed, until the source is added. */
export function AddSourceSheet({ chatId, kind, onClose, onAdded }: AddSourceSheetProps) {
  const [typed, setTyped] = useState(EMPTY);
  const [isAdding, change] = useChange();
  // Trimmed, so that spaces alone leave the button disabled and pasted ones around the value
  // aren't sent.
  const first = typed.first.trim();
  const isShop = kind === 'shopify';

  const add = () => {
    // The field for the days keeps digits only, so "30 d" becomes "30" and is sent as 30. A blank
    // field becomes 0, because `Number('')` is 0, and the list of sources shows 0 as permanent
    // access. The product ids go out as typed.
    const source: NewSource = isShop
      ? {
          kind: 'shopify',
          secret: first,
          product_ids: typed.products,
          access_days: Number(typed.days),
        }
      : { kind: 'lookup', url: first };
    // When the outcome is in doubt, the sheet closes but the typed values stay. Only a confirmed
    // addition empties them, before the caller gets the answer.
    void change(() => addSource(chatId, source), {
      inDoubt: onClose,
      done: (answer) => {
        setTyped(EMPTY);
        onAdded(answer);
      },
    });
  };

  const title = isShop ? t('chat.access.connectShopifyId') : t('chat.access.checkFromMyPlatformId');
  return (
    <Sheet
      keyboardAware
      open={kind !== null}
      locked={isAdding}
      onClose={onClose}
      accessibilityLabel={title}
      bodyStyle={styles.body}
      footer={
        <Button
          title={t('academy.manage.addId')}
          disabled={first === ''}
          loading={isAdding}
          onPress={add}
        />
      }
    >
      <SheetTitle>{title}</SheetTitle>
      <LabelledInput
        ltr
        code
        label={isShop ? t('chat.access.webhookSigningKeyId') : 'URL'}
        placeholder={isShop ? undefined : 'https://example.com/check'}
        value={typed.first}
        onChangeText={(text) => setTyped({ ...typed, first: text })}
      />
      {isShop && (
        <>
          <LabelledInput
            ltr
            code
            label={t('chat.access.productIdsLeaveBlankToIncludeAllId')}
            value={typed.products}
            onChangeText={(products) => setTyped({ ...typed, products })}
          />
          <LabelledInput
            ltr
            keyboardType="number-pad"
            label={t('chat.access.daysOfAccessPerPaymentLeaveBlankId')}
            value={typed.days}
            onChangeText={(days) => setTyped({ ...typed, days: days.replace(/\D/g, '') })}
          />
        </>
      )}
    </Sheet>
  );
}

const styles = StyleSheet.create({
  body: { gap: 12, paddingHorizontal: 16, paddingBottom: 16 },
});
