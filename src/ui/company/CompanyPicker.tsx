import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { isolateLtr } from '@/i18n/text';
import { fetchOwnBrands } from '@/lib/brand-api';
import type { BrandReference } from '@/lib/records';
import { Avatar, Empty, ListAwaited, Row, Sheet, Txt, useLoad } from '../kit';

interface CompanyPickerProps {
  open: boolean;
  onClose: () => void;
  /** Choosing doesn't close the sheet: that is the caller's. */
  onSelect: (company: BrandReference) => void;
  selected?: Pick<BrandReference, 'id'> | null;
  /** Offers to have no company any more. */
  onClear?: () => void;
}

/** One of the companies that the user manages. */
export function CompanyPicker({
  open,
  onClose,
  onSelect,
  selected = null,
  onClear,
}: CompanyPickerProps) {
  const title = t('brand.chooseCompany');
  return (
    <Sheet open={open} onClose={onClose} accessibilityLabel={title} bodyStyle={styles.body}>
      <Txt w="bold" size={19} accessibilityRole="header" style={styles.text}>
        {title}
      </Txt>
      {onClear && selected && (
        <Row icon="close" title={t('brand.noCompany')} chevron={false} onPress={onClear} />
      )}
      <Companies selectedId={selected?.id} onSelect={onSelect} />
    </Sheet>
  );
}

interface CompaniesProps {
  selectedId?: string;
  onSelect: (company: BrandReference) => void;
}

/** Asked for anew whenever the sheet opens: companies are made and handed over elsewhere. */
function Companies({ selectedId, onSelect }: CompaniesProps) {
  const { loaded, reload } = useLoad('companies', fetchOwnBrands);
  if (loaded.kind !== 'ready') {
    return (
      <View style={styles.text}>
        <ListAwaited loaded={loaded} retry={reload} />
      </View>
    );
  }
  if (loaded.value.length === 0)
    return <Empty icon="users" title={t('brand.noManagedCompanies')} />;
  return loaded.value.map((company) => {
    const isSelected = company.id === selectedId;
    return (
      <Row
        key={company.id}
        title={company.name}
        sub={isolateLtr(`@${company.handle}`)}
        value={isSelected ? t('brand.selectedCompany') : undefined}
        right={<Avatar uri={company.avatar} name={company.name} seed={company.id} size={34} />}
        accessibilityState={{ selected: isSelected }}
        onPress={() => onSelect(company)}
      />
    );
  });
}

const styles = StyleSheet.create({
  body: { gap: 4, paddingBottom: 8 },
  text: { marginHorizontal: 16, marginVertical: 6, gap: 8 },
});
