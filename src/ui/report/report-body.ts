/** What is reported, and to whom the report goes. */
import type { ReportReason } from '@/lib/records';

export interface ReportTarget {
  kind: 'message' | 'user' | 'chat';
  /** The message's number in its chat, or the id of the user or the chat. */
  target: string;
  /** The chat in which it is reported. */
  chat?: string;
}

/** A spoilt link names nothing: whoever writes a report about it would do so in vain. */
export const isNamed = ({ kind, target, chat }: ReportTarget): boolean =>
  kind === 'message' ? !!chat && /^[1-9]\d{0,15}$/.test(target) : target !== '';

export interface ReportForm {
  reason: ReportReason;
  details: string;
  /** The platform's team is to know as well. */
  tellsPlatform: boolean;
}

/**
 * A chat's own team receives what is reported in it. About the chat itself the platform decides, and about a child's
 * safety: the report may be about somebody of that team.
 */
export const isForTeam = ({ kind, chat }: ReportTarget, { reason }: ReportForm): boolean =>
  !!chat && kind !== 'chat' && reason !== 'child_safety';

export const isForPlatform = (target: ReportTarget, form: ReportForm): boolean =>
  !isForTeam(target, form) || form.tellsPlatform;

/** The report as it is sent, without its id. */
export function reportBody(target: ReportTarget, form: ReportForm) {
  return {
    target_kind: target.kind,
    target_id: target.target,
    chat_id: target.chat,
    seq: target.kind === 'message' ? Number(target.target) : undefined,
    reason: form.reason,
    comment: form.details,
    ...(isForTeam(target, form) && {
      scope: 'admins' as const,
      also_platform: form.tellsPlatform,
    }),
  };
}
