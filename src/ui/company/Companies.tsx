/*
 * Loads the user's companies and shows the waiting view, a text for an empty answer, or one row
 * for each company that opens its management screen. The button for a new company stands outside
 * that choice, so it is there while the list loads and after a failure.
 */
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { fetchOwnBrands } from '@/lib/brand-api';
import { router } from '@/lib/navigation';
import { plainScreen } from '@/lib/screens';
import { openScreen } from '../common/open-screen';
import {
  Button,
  Empty,
  Header,
  Row,
  SafeScrollView,
  Screen,
  ScreenAwaited,
  Section,
  useFailureNotice,
  useLoad,
} from '../kit';

/** The companies that the user runs, with a button to create another. */
export function Companies() {
  const { loaded, reload } = useLoad('companies', fetchOwnBrands);
  // Covers a later load that fails while rows are shown: they stay, and a notice tells of it.
  useFailureNotice(loaded);
  // The kind is tested before the length, because only a ready load has a value to read.
  return (
    <Screen>
      <Header title={t('brand.companies')} />
      <SafeScrollView>
        <Button
          icon="plus"
          title={t('brand.create')}
          onPress={() => router.push(plainScreen('brand/new'))}
          style={styles.create}
        />
        {loaded.kind !== 'ready' ? (
          <ScreenAwaited loaded={loaded} retry={reload} />
        ) : loaded.value.length === 0 ? (
          <Empty icon="users" title={t('brand.noManagedCompanies')} />
        ) : (
          <Section>
            {loaded.value.map(({ id, name }) => (
              <Row
                key={id}
                icon="users"
                title={name}
                onPress={() => openScreen('brand/manage', id)}
              />
            ))}
          </Section>
        )}
      </SafeScrollView>
    </Screen>
  );
}

const styles = StyleSheet.create({ create: { margin: 16, marginBottom: 0 } });
