/** What is reported, and who receives the report. */
import type { ReportReason } from '@/lib/records';

export interface ReportTarget {
  kind: 'message' | 'user' | 'chat';
  /** The message's number in its chat, or the id of the user or the chat. */
  target: string;
  /** The chat in which it is reported. */
  chat?: string;
}

/** Whether the target is valid. From a damaged link it isn't, and the report would be useless. */
export const isNamed = ({ kind, target, chat }: ReportTarget): boolean =>
  kind === 'message' ? !!chat && /^[1-9]\d{0,15}$/.test(target) : target !== '';

export interface ReportForm {
  reason: ReportReason;
  details: string;
  /** Also sends the report to the platform's team. */
  tellsPlatform: boolean;
}

/**
 * A chat's own team receives reports about its content. Reports about the chat itself or a child's
 * safety go to the platform, since they may be about somebody of that team.
 */
export const isForTeam = ({ kind, chat }: ReportTarget, { reason }: ReportForm): boolean =>
  !!chat && kind !== 'chat' && reason !== 'child_safety';

export const isForPlatform = (target: ReportTarget, form: ReportForm): boolean =>
  !isForTeam(target, form) || form.tellsPlatform;

/** The request's body, without the report's id. */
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
