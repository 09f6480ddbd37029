/*
 * Holds each chat's device rules and applies them to calls. `protectionOf` hands out the live
 * record, creating it on first use, and `admit` checks a session against it. Refusals are thrown,
 * so a call that returns from `admit` may go on.
 */
import type {
  DeviceClass,
  ProtectionPolicyRecord,
  SecurityStudentRecord,
} from '../src/lib/records';
import { isTeam } from './access';
import { type Call, refuse } from './router';
import { type Chat, inWorld, type Member, type World } from './world';

/**
 * Per account, unlike `excluded`, which holds session ids: a lock stops a student on every device,
 * an exclusion only in one session.
 */
type Flags = Pick<SecurityStudentRecord, 'recent_switch' | 'recent_concurrency' | 'locked_at'>;

/** The rules that a community's team has set for devices. */
interface Protection {
  policy: ProtectionPolicyRecord;
  /** Sessions excluded from the group. */
  excluded: Set<string>;
  flags: Map<string, Flags>;
  /** Whether the team is shown changes of devices. */
  isWatched: boolean;
}

const protectionsOf = inWorld(() => new Map<string, Protection>());

/**
 * The defaults allow every device. They are stored even on a first read, so that what a caller
 * changes in the returned object is kept.
 */
export function protectionOf(world: World, chat: Chat): Protection {
  const all = protectionsOf(world);
  const found = all.get(chat.id) ?? {
    policy: {
      mobile_access: true,
      mobile_video: true,
      desktop_access: true,
      desktop_video: true,
      protect_download: false,
      protect_capture: false,
      capture_action: 'close_app',
    },
    excluded: new Set(),
    flags: new Map(),
    isWatched: false,
  };
  all.set(chat.id, found);
  return found;
}

const PHONES = ['android', 'ios'];
/**
 * Every platform other than the two phones counts as desktop.
 */
export const deviceClassOf = (platform: string): Exclude<DeviceClass, 'tv'> =>
  PHONES.includes(platform) ? 'mobile' : 'desktop';

/** The app shows these unchanged, so they are sent in the language of the request. */
const REASONS = {
  group_locked: {
    ar: 'أوقف فريق المجموعة وصولك إليها.',
    en: 'The group’s team has locked your access to it.',
    fr: 'L’équipe du groupe a bloqué votre accès.',
    es: 'El equipo del grupo bloqueó tu acceso.',
  },
  group_device_revoked: {
    ar: 'ألغى فريق المجموعة وصول هذا الجهاز إليها.',
    en: 'The group’s team has revoked this device’s access.',
    fr: 'L’équipe du groupe a révoqué l’accès de cet appareil.',
    es: 'El equipo del grupo revocó el acceso de este dispositivo.',
  },
  platform_not_allowed: {
    ar: 'لا تسمح المجموعة بهذا على هذا النوع من الأجهزة.',
    en: 'The group doesn’t allow this on this kind of device.',
    fr: 'Le groupe ne l’autorise pas sur ce type d’appareil.',
    es: 'El grupo no lo permite en este tipo de dispositivo.',
  },
};

/** Refuses students whose device the team has excluded from the group, or from its videos. */
export function admit(
  { world, session, request }: Pick<Call, 'world' | 'session' | 'request'>,
  chat: Chat,
  member: Member,
  to: 'access' | 'video' = 'access',
) {
  // Reads the map directly, so checking a chat without rules creates no record. Such chats, calls
  // without a session and the team itself pass.
  const protection = protectionsOf(world).get(chat.id);
  if (!protection || !session || isTeam(member)) return;
  const { policy, excluded, flags } = protection;
  // `refuse` throws, so the first reason that applies is the one reported: the lock, then the
  // session, then the kind of device.
  const stop = (code: keyof typeof REASONS) => {
    const lang = request.headers['x-lang'] as keyof (typeof REASONS)[typeof code];
    refuse(403, code, REASONS[code][lang]);
  };
  if (flags.get(member.account)?.locked_at) stop('group_locked');
  if (excluded.has(session.id)) stop('group_device_revoked');
  const kind = deviceClassOf(session.platform);
  // Video needs both rights: with `mobile_access` off and `mobile_video` on, a phone is still
  // refused a video. For `access`, both tests read the same field.
  if (!policy[`${kind}_access`] || !policy[`${kind}_${to}`]) stop('platform_not_allowed');
}
