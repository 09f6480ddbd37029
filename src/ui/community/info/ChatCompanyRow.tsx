import { useState } from 'react';
import { ActivityIndicator } from 'react-native';
import { t } from '@/i18n';
import { path } from '@/lib/api';
import { ask } from '@/lib/ask';
import { errText } from '@/lib/error-texts';
import type { BrandReference, ChatRecord } from '@/lib/records';
import { patchChat, sync } from '@/lib/store';
import { CompanyPicker } from '../../company/CompanyPicker';
import { Row, Sheet, SheetItem, toast, Txt, useChange } from '../../kit';
import { useTheme } from '../../theme';

/** Shows a community on the page of one of its owner's companies, or takes it off there. */
export function ChatCompanyRow({ chat }: { chat: Pick<ChatRecord, 'id' | 'brand'> }) {
  const theme = useTheme();
  const { id, brand } = chat;
  const [isOpen, setOpen] = useState(false);
  const [isChanging, change] = useChange();
  const close = () => setOpen(false);

  const link = (company: BrandReference, isLink: boolean) => {
    close();
    const place = path`/brands/${company.id}/chats/${id}`;
    void change(() => (isLink ? ask('PUT', place, {}) : ask('DELETE', place)), {
      done: () => {
        patchChat(id, { brand: isLink ? company : null });
        void sync(true);
      },
      failed: (error) => {
        toast(errText(error), 'err');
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
          onPress={() => brand && link(brand, false)}
        />
        <SheetItem icon="close" title={t('common.cancel')} onPress={close} />
      </Sheet>
      <CompanyPicker
        open={isOpen && !brand}
        onClose={close}
        onSelect={(company) => link(company, true)}
      />
    </>
  );
}
