/*
 * Offers the user's companies in a sheet and passes the chosen one to the caller. The outer
 * component draws the title and the button for no company, while the inner one loads the list and
 * finds the record for the chosen id. The choice itself is not kept here: it comes in as selected
 * and changes only through the callbacks.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { handleLabel } from '@/i18n/text';
import { fetchOwnBrands } from '@/lib/brand-api';
import type { BrandReference } from '@/lib/records';
import { Avatar, Empty, ListAwaited, Row, RowChoice, Sheet, Txt, useLoad } from '../kit';

interface CompanyPickerProps {
  open: boolean;
  /**
   * Goes to the sheet alone; neither choosing nor clearing calls it.
   */
  onClose: () => void;
  /** Must also close the sheet. */
  onSelect: (company: BrandReference) => void;
  /**
   * Only the id is needed, to mark its row. Without a selection, the button for no company is
   * hidden even if onClear is given.
   */
  selected?: Pick<BrandReference, 'id'> | null;
  /** Adds a button to choose no company. */
  onClear?: () => void;
}

/** A sheet for choosing one of the companies that the user manages. */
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

/** Loads whenever the sheet opens, since companies are created and transferred elsewhere. */
function Companies({ selectedId, onSelect }: CompaniesProps) {
  // Called in a child of the sheet, since a hook in CompanyPicker would also run while the sheet
  // is closed.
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
  return (
    <RowChoice
      actsAtOnce
      label={t('brand.chooseCompany')}
      options={loaded.value.map(({ id, name, handle, avatar }) => ({
        value: id,
        title: name,
        sub: handleLabel(handle),
        picture: <Avatar uri={avatar} name={name} seed={id} size={34} />,
      }))}
      value={selectedId ?? null}
      onChange={(id) => {
        // RowChoice reports just an id, but the caller needs the whole record, so it is looked up
        // in the list that the options came from. An unknown id selects nothing.
        const company = loaded.value.find((one) => one.id === id);
        if (company) onSelect(company);
      }}
    />
  );
}

const styles = StyleSheet.create({
  body: { gap: 4, paddingBottom: 8 },
  text: { marginHorizontal: 16, marginVertical: 6, gap: 8 },
});
