import { ask } from '@/lib/ask';
import { decision } from '@/lib/deeds';
import { once } from '@/lib/doubt';
import type { ReportAction } from '@/lib/records';

/** The reports that wait for a decision. */
export const loadReports = async () => (await ask('GET /admin/reports')).reports;

export const decideReport = (id: string, action: ReportAction) =>
  once('POST /admin/reports/:id', { id, body: { action } }, decision('report', id, loadReports));
