import type { Done, YesNo } from './contract';
import type { DeviceClass } from './device-link';
import type { AnyId } from './ids';
import type { Need, Needs } from './needs';

type SecurityUser = { id: string; name?: string | null; username?: string | null };

/** Only its presence is used: its format isn't defined. */
type SomeTime = number | string | null;

/** A device on which a student uses the app. */
export interface StudentDeviceRecord {
  device_class: DeviceClass;
  /** The name that it gave at sign-in. */
  device: string;
  platform: string;
  city?: string;
  country?: string;
  last_seen?: number | null;
  /** False once it is signed out. */
  active?: boolean;
  /** The team has excluded this device from the group. */
  excluded: boolean;
  /** The session on the device. */
  session_id: string;
}

export interface SecurityStudentRecord {
  user: SecurityUser;
  devices: StudentDeviceRecord[];
  recent_switch?: YesNo;
  recent_concurrency?: YesNo;
  /** Until then, the student can't enter a code to link a device. */
  link_code_locked_until?: SomeTime;
  /** Since then, the student is locked out of the group. */
  locked_at?: SomeTime;
  banned: boolean;
}

/** What happens when a screen recorder is found. */
export type CaptureAction = 'close_app' | 'report_lock';

export interface ProtectionPolicyRecord {
  mobile_access: boolean;
  mobile_video: boolean;
  desktop_access: boolean;
  desktop_video: boolean;
  protect_download: boolean;
  protect_capture: boolean;
  capture_action: CaptureAction;
}

type SecurityEventKind =
  | 'switch'
  | 'blocked'
  | 'capture'
  | 'unlock'
  | 'ban'
  | 'unban'
  | 'device_revoked'
  | 'device_restored'
  | 'device_unlock'
  | 'concurrent_playback'
  | 'device_link'
  | 'device_change'
  | 'device_link_limit';

/** The event's kind decides which fields there are. */
interface SecurityEventDetails {
  same_lesson?: YesNo;
  same_course?: YesNo;
  different_location?: YesNo;
  lesson_title?: string;
  lesson_id?: string;
  other_lesson_title?: string;
  other_lesson_id?: string;
  other_city?: string;
  other_country?: string;
  public_network?: 'match' | 'different';
  reason?: string;
}

export interface SecurityEventRecord {
  id: AnyId;
  kind: SecurityEventKind;
  user: SecurityUser;
  chat_title: string;
  /** Device names before and after; `to` alone is the device concerned. */
  from?: string;
  to?: string;
  platform?: string;
  city?: string;
  country?: string;
  /** The program that recorded the screen. */
  program?: string;
  /** What was done about it, or what was decided. */
  action?: string;
  details?: SecurityEventDetails | null;
  /** The class of the device to be replaced. */
  device_class?: DeviceClass;
  at?: number | null;
  /** Until then the user may not change devices again. */
  locked_until?: number | null;
}

export interface SecurityOverviewRecord {
  students: SecurityStudentRecord[];
  /** Asks for the next page of students. */
  next?: string | null;
  events: SecurityEventRecord[];
  /** Missing switches are off. */
  policy: Partial<ProtectionPolicyRecord>;
  can_ban: boolean;
}

/** An account that may not enter a link code for now. */
export interface LinkCodeLockRecord {
  user_id: string;
  name?: string | null;
  username?: string | null;
  next_at?: number | null;
}

/** A member who moved to another device, or was kept from moving back. */
export interface DeviceEventRecord {
  id: AnyId;
  kind: SecurityEventKind;
  user: SecurityUser & { avatar: string | null };
  email?: string;
  from?: string;
  to?: string;
  at?: number | null;
  locked_until?: number | null;
}

export interface DeviceWatchRecord {
  enabled: boolean;
  events: DeviceEventRecord[];
}

/** Groups whose security the user looks after, a page at a time. */
export interface ManagedGroupsAnswer {
  groups: { id: string; title: string }[];
  /** Where the next page begins; null after the last one. */
  next: string | null;
}

export interface SecurityCalls {
  'GET /me/protection-groups': { query: { after?: string }; answer: ManagedGroupsAnswer };
  'GET /chats/:id/security': { query: { after?: string }; answer: SecurityOverviewRecord };
  'POST /chats/:id/security/students/:uid': {
    body: {
      action: 'unlock' | 'ban' | 'unban' | 'revoke_device' | 'restore_device' | 'unlock_link_code';
      session_id?: string;
    };
    answer: Done;
    repeat: 'until answered';
  };
  'PATCH /chats/:id/protection': {
    body: {
      mobile_access?: boolean;
      mobile_video?: boolean;
      desktop_access?: boolean;
      desktop_video?: boolean;
      protect_download?: boolean;
      protect_capture?: boolean;
      capture_action?: CaptureAction;
    };
    answer: Done;
    repeat: 'until answered';
  };
  'GET /chats/:id/device-events': { answer: DeviceWatchRecord };
  'PUT /chats/:id/device-watch': {
    body: { enabled: boolean };
    answer: Done;
    repeat: 'until answered';
  };
  'GET /admin/devices': { answer: { events: SecurityEventRecord[] } };
  'GET /admin/device-link-locks': { answer: { locks: LinkCodeLockRecord[] } };
  'POST /admin/users/:uid/device-unlock': { answer: Done; repeat: 'until answered' };
  'POST /admin/users/:uid/device-link-unlock': { answer: Done; repeat: 'until answered' };
}

const managedGroupsNeeds = {
  groups: [{ id: 'text', title: 'text' }],
} satisfies Need<ManagedGroupsAnswer>;

const securityUserNeeds = {
  id: 'text',
  name: ['perhaps', 'text'],
  username: ['perhaps', 'text'],
} satisfies Need<SecurityUser>;

const studentDeviceNeeds = {
  device_class: 'text',
  last_seen: ['perhaps', 'number'],
} satisfies Need<StudentDeviceRecord>;

const securityStudentNeeds = {
  user: securityUserNeeds,
  devices: [studentDeviceNeeds],
} satisfies Need<SecurityStudentRecord>;

const securityEventNeeds = {
  id: 'id',
  user: securityUserNeeds,
  details: ['perhaps', {}],
  at: ['perhaps', 'number'],
} satisfies Need<SecurityEventRecord>;

const securityOverviewNeeds = {
  students: [securityStudentNeeds],
  events: [securityEventNeeds],
  policy: {},
} satisfies Need<SecurityOverviewRecord>;

const deviceEventNeeds = {
  id: 'id',
  user: securityUserNeeds,
  at: ['perhaps', 'number'],
} satisfies Need<DeviceEventRecord>;

const deviceWatchNeeds = {
  enabled: 'flag',
  events: [deviceEventNeeds],
} satisfies Need<DeviceWatchRecord>;

const linkCodeLockNeeds = {
  user_id: 'text',
  next_at: ['perhaps', 'number'],
} satisfies Need<LinkCodeLockRecord>;

export const securityAnswers = {
  'GET /me/protection-groups': managedGroupsNeeds,
  'GET /chats/:id/security': securityOverviewNeeds,
  'GET /chats/:id/device-events': deviceWatchNeeds,
  'GET /admin/devices': { events: [securityEventNeeds] },
  'GET /admin/device-link-locks': { locks: [linkCodeLockNeeds] },
} satisfies Needs<SecurityCalls>;
