/*
 * Shows a company by its handle: a head with its profile and buttons, then its chats. `Company`
 * loads the details once and gives them to both parts, and the chats get `reload` to ask for newer
 * ones. Its `key` is the handle, so moving to another company starts with fresh state instead of
 * showing the earlier one's. Without a handle nothing is loaded, and the page says that the
 * company is unavailable.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { countLabel, members } from '@/i18n/format';
import { isolateLtr } from '@/i18n/text';
import { SHARE } from '@/lib/api';
import { errText } from '@/lib/error-texts';
import type { BrandDetailsRecord } from '@/lib/records';
import { shareLink } from '@/lib/share/links';
import { pageName } from '../common/open-page';
import { openScreen } from '../common/open-screen';
import { PageName } from '../common/PageName';
import {
  Avatar,
  Button,
  Empty,
  Header,
  ResponsiveRow,
  RiseIn,
  SafeKeyboardScrollView,
  Screen,
  Txt,
} from '../kit';
import { useTheme } from '../kit/look/theme';
import { BrandAwaited } from './BrandAwaited';
import { BrandChats } from './BrandChats';
import { useBrandDetails } from './use-brand-details';

/** A company's public page. */
export const BrandPage = ({ handle }: { handle?: string }) =>
  handle ? (
    <Company key={handle} handle={handle} />
  ) : (
    <Screen>
      <Header title={t('brand.companies')} />
      <Empty icon="search" title={t('brand.unavailable')} />
    </Screen>
  );

function Company({ handle }: { handle: string }) {
  const theme = useTheme();
  // Details and an error can be there together. Without details, `BrandAwaited` fills the screen
  // for both loading and failure; with them, the content stays and the error is added below it.
  // Until the details arrive, the header takes its title from `pageName`.
  const { details, error, reload } = useBrandDetails(handle);
  return (
    <Screen>
      <Header title={details?.brand.name ?? pageName('brand', handle)} />
      {details ? (
        <SafeKeyboardScrollView contentContainerStyle={styles.page}>
          <RiseIn>
            <BrandHead details={details} />
            <BrandChats details={details} reload={reload} />
          </RiseIn>
          {error !== undefined && (
            <Txt center color={theme.danger} style={styles.error}>
              {errText(error)}
            </Txt>
          )}
        </SafeKeyboardScrollView>
      ) : (
        <BrandAwaited error={error} retry={reload} />
      )}
    </Screen>
  );
}

const share = (handle: string) => void shareLink(`${SHARE}/@${encodeURIComponent(handle)}`);

/**
 * Whether the button for managing appears depends on `can_manage` in the loaded details. That
 * screen is opened by the company's id, unlike this page, which goes by the handle.
 */
function BrandHead({ details: { brand, can_manage: canManage } }: { details: BrandDetailsRecord }) {
  // `groups` and `members` are totals from the record, not counts of the rows below, which leave
  // out hidden private chats. The line with them needs both, and 0 counts as present. `members` is
  // renamed because the imported formatter has that name.
  const { id, name, handle, avatar, about, groups: listed, members: people } = brand;
  return (
    <View style={styles.head}>
      <View style={styles.card}>
        <Avatar uri={avatar} name={name} seed={id} size={76} />
        <PageName name={name} isVerified={!!brand.verified} />
        <Txt dim={2} numberOfLines={1}>
          {isolateLtr(`@${handle}`)}
        </Txt>
        {listed != null && people != null && (
          <Txt dim={2} center>
            {t('brand.totals', {
              groups: countLabel(listed, 'community'),
              members: members(people),
            })}
          </Txt>
        )}
        {!!about && (
          <Txt center textFlow="content" style={styles.about}>
            {about}
          </Txt>
        )}
      </View>
      <ResponsiveRow>
        <Button
          kind="secondary"
          icon="share"
          title={t('brand.share')}
          onPress={() => share(handle)}
          style={styles.button}
        />
        {canManage && (
          <Button
            kind="secondary"
            icon="settings"
            title={t('brand.manage')}
            onPress={() => openScreen('brand/manage', id)}
            style={styles.button}
          />
        )}
      </ResponsiveRow>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { paddingTop: 20 },
  head: { gap: 14, paddingHorizontal: 16 },
  card: { alignItems: 'center', gap: 4 },
  about: { marginTop: 6 },
  /** Makes the buttons equally wide, whatever their text. */
  button: { flexGrow: 1, flexBasis: 0 },
  error: { margin: 16 },
});
