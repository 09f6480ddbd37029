/*
 * Shows one row that links a community to a company or removes the link. A press only sets
 * `isOpen`; whether the chat has a company then decides what opens, the sheet that offers the
 * removal or the picker. Both lead to `set`, which closes them and saves.
 */
import { useState } from 'react';
import { ActivityIndicator } from 'react-native';
import { t } from '@/i18n';
import { linkBrandChat } from '@/lib/brand-api';
import { errText } from '@/lib/error-texts';
import type { BrandReference, ChatRecord } from '@/lib/records';
import { patchChat, sync } from '@/lib/store';
import { toast } from '@/lib/toast';
import { CompanyPicker } from '../../company/CompanyPicker';
import { Row, Sheet, SheetItem, Txt, useChange } from '../../kit';
import { useTheme } from '../../kit/look/theme';

/**
 * The store is changed only after the server has accepted, so a refused link doesn't show up in
 * it. The sync isn't awaited, and the row stops being busy without it.
 */
async function saveCompany(id: string, company: BrandReference, isLink: boolean): Promise<void> {
  await linkBrandChat(company.id, id, isLink);
  patchChat(id, { brand: isLink ? company : null });
  void sync(true);
}

/** Lists a community on the page of one of its owner's companies, or removes it there. */
export function ChatCompanyRow({ chat }: { chat: Pick<ChatRecord, 'id' | 'brand'> }) {
  const theme = useTheme();
  const { id, brand } = chat;
  const [isOpen, setOpen] = useState(false);
  const [isChanging, change] = useChange();
  const close = () => setOpen(false);

  const set = (company: BrandReference, isLink: boolean) => {
    // Must close first. Saving flips `brand`, and with `isOpen` still true a removed link would at
    // once open the picker, and a new one the sheet that offers to remove it.
    close();
    void change(() => saveCompany(id, company, isLink), {
      failed: (error, stays) => {
        // Only the message depends on `stays`. The sync runs after each failure, to bring the
        // store back in line with the server.
        if (stays()) toast(errText(error), 'err');
        void sync(true);
      },
    });
  };
  return (
    <>
      <Row
        icon="building"
        title={t(brand ? 'brand.unlink' : 'brand.link')}
        sub={brand?.name}
        right={isChanging && <ActivityIndicator color={theme.accent} />}
        accessibilityState={{ busy: isChanging }}
        onPress={() => {
          // Keeps a second choice from starting while the first is being saved.
          if (!isChanging) setOpen(true);
        }}
      />
      <Sheet open={isOpen && !!brand} onClose={close} accessibilityLabel={brand?.name}>
        <Txt w="bold" size={19} accessibilityRole="header" style={{ marginHorizontal: 20 }}>
          {brand?.name}
        </Txt>
        <SheetItem
          danger
          icon="building"
          title={t('brand.unlink')}
          onPress={() => brand && set(brand, false)}
        />
        <SheetItem icon="close" title={t('common.cancel')} onPress={close} />
      </Sheet>
      <CompanyPicker
        open={isOpen && !brand}
        onClose={close}
        onSelect={(company) => set(company, true)}
      />
    </>
  );
}
