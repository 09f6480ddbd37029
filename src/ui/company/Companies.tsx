import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { fetchOwnBrands } from '@/lib/brand-api';
import { router } from '@/lib/navigation';
import { plainScreen } from '@/lib/screens';
import { openScreen } from '../common/open-screen';
import {
  Button,
  Header,
  ListAwaited,
  Row,
  SafeScrollView,
  Screen,
  Section,
  Txt,
  useFailureNotice,
  useLoad,
} from '../kit';

/** The companies that the user runs, and the way to another one. */
export function Companies() {
  const { loaded, reload } = useLoad('companies', fetchOwnBrands);
  useFailureNotice(loaded);
  return (
    <Screen>
      <Header title={t('brand.companies')} />
      <SafeScrollView>
        <View style={styles.part}>
          <Button
            icon="plus"
            title={t('brand.create')}
            onPress={() => router.push(plainScreen('brand/new'))}
          />
          {loaded.kind !== 'ready' ? (
            <ListAwaited loaded={loaded} retry={reload} />
          ) : (
            loaded.value.length === 0 && <Txt dim={2}>{t('brand.noManagedCompanies')}</Txt>
          )}
        </View>
        {loaded.kind === 'ready' && (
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

const styles = StyleSheet.create({ part: { gap: 14, padding: 16, paddingBottom: 0 } });
