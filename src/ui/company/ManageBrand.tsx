/*
 * Loads a company and shows its editor and billing if the loaded record allows managing it. Both
 * get the same details, so when the editor refreshes them, the billing sees a new record and loads
 * again. Without an id there is only the title.
 */
import { t } from '@/i18n';
import { Empty, Header, SafeKeyboardScrollView, Screen } from '../kit';
import { BrandAwaited } from './BrandAwaited';
import { BrandEditor } from './BrandEditor';
import { CompanyBilling } from './CompanyBilling';
import { useBrandDetails } from './use-brand-details';

/** Where a company's managers edit it and see its spending. */
export const ManageBrand = ({ id }: { id?: string }) =>
  id ? (
    <ManageBrandRoute key={id} id={id} />
  ) : (
    <Screen>
      <Header title={t('brand.manage')} />
    </Screen>
  );

/**
 * Keyed by id above, so another company starts with fresh state.
 */
function ManageBrandRoute({ id }: { id: string }) {
  const { details, error, reload, refresh } = useBrandDetails(id);
  // False while details are missing too, so the branches below tell a refusal from a load that is
  // unfinished or failed.
  const canManage = details?.can_manage === true;
  return (
    <Screen>
      <Header title={t('brand.manage')} subtitle={canManage ? details.brand.name : undefined} />
      {canManage ? (
        <SafeKeyboardScrollView>
          <BrandEditor details={details} refresh={refresh} />
          <CompanyBilling details={details} />
        </SafeKeyboardScrollView>
      ) : details ? (
        <Empty icon="lock" title={t('api.youDontHavePermissionToDoThis')} />
      ) : (
        <BrandAwaited error={error} retry={reload} />
      )}
    </Screen>
  );
}
