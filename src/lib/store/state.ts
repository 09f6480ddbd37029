import { create } from 'zustand';
import type {
  AcademyMembershipRecord,
  AcademyReference,
  DeviceControls,
  Features,
  MeRecord,
  MessageRecord,
} from '../records';
import { type ChatIndex, EMPTY_CHAT_INDEX } from './chats/chat-index';
import type { ChatEntryRecord } from './window/chat-entry';

export type SignOutReason = null | 'new_device' | 'deleted' | 'ended';

/** By chat id. Replaced as a whole with every change, never changed in place. */
type PerChat<Value> = Readonly<Record<string, Value>>;

export interface StoreState extends ChatIndex {
  /** Start-up has decided whether there is a session; nothing is routed before. */
  ready: boolean;
  authed: boolean;
  needsProfile: boolean;
  me: MeRecord | null;
  features: Features;
  device_controls: DeviceControls | undefined;
  has_earnings: boolean | null | undefined;
  myAcademies: AcademyMembershipRecord[];
  /** Why the server ended the last session. */
  revokedReason: SignOutReason;
  online: boolean;
  /** Time of the last invitation event: lists of invitations reload when it changes. */
  inviteTick: number;
  academies: Record<string, AcademyReference>;
  /** Each chat's window: accepted messages in timeline order, then the unsent ones. */
  msgs: PerChat<MessageRecord[]>;
  hasOlder: PerChat<boolean>;
  hasNewer: PerChat<boolean>;
  entry: PerChat<ChatEntryRecord>;
  /** Raised whenever a window gets a new position, so that the list repositions. */
  windowRevision: PerChat<number>;
  /** The message that the position centres on; null is the bottom. */
  windowAnchor: PerChat<number | null>;
  /** Why the window could not be read, if the last attempt has failed. */
  windowError: PerChat<Error | undefined>;
  pagingEdge: PerChat<'older' | 'newer' | undefined>;
  unreadMentionSeqs: PerChat<number[]>;
  pins: PerChat<number[]>;
  typing: PerChat<{ name: string; at: number } | undefined>;
  openChatId: string | null;
  /** The open chat's first window is still being read. */
  openingWindow: boolean;
  /** While that window loads, the user's unsent messages are shown alone. */
  showsUnsent: boolean;
}

/** Used until the server has sent the switches: unknown doesn't mean off. */
export const UNKNOWN_FEATURES: Features = {};

/** The account's part of the state, as it is after sign-out. */
export const NO_SESSION = {
  authed: false,
  me: null,
  features: UNKNOWN_FEATURES,
  device_controls: undefined,
  has_earnings: undefined,
  myAcademies: [],
  ...EMPTY_CHAT_INDEX,
  academies: {},
  msgs: {},
  hasOlder: {},
  hasNewer: {},
  entry: {},
  windowRevision: {},
  windowAnchor: {},
  windowError: {},
  pagingEdge: {},
  unreadMentionSeqs: {},
  pins: {},
  typing: {},
  openChatId: null,
  openingWindow: false,
  showsUnsent: false,
} satisfies Partial<StoreState>;

export const useStore = create<StoreState>()(() => ({
  ready: false,
  needsProfile: false,
  revokedReason: null,
  online: true,
  inviteTick: 0,
  ...NO_SESSION,
}));

export const state = useStore.getState;

/** Merges a change into the state and notifies the screens once. Only for the store's own code. */
export const publish = (change: Partial<StoreState>): void => useStore.setState(change);

type PerChatField = Exclude<
  {
    [Field in keyof StoreState]: StoreState[Field] extends PerChat<infer _Value>
      ? string extends keyof StoreState[Field]
        ? Field
        : never
      : never;
  }[keyof StoreState],
  keyof ChatIndex | 'academies' | 'features'
>;

/** One chat's new values in several per-chat maps, as a change to publish. */
export function forChat(
  chatId: string,
  values: { [Field in PerChatField]?: StoreState[Field][string] },
  before: StoreState = state(),
): Partial<StoreState> {
  const change: Record<string, unknown> = {};
  for (const [field, value] of Object.entries(values)) {
    change[field] = { ...(before[field as PerChatField] as object), [chatId]: value };
  }
  return change as Partial<StoreState>;
}
