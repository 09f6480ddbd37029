import { useStore } from '@/lib/store';

/** Whether the user is of the platform's staff. For pages whose title is loaded; `ConsolePage` asks by itself. */
export const useIsStaff = (): boolean => useStore(({ me }) => me?.platform_admin === true);
