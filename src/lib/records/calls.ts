import type { AcademyCalls } from './academy';
import type { AccessCalls } from './access';
import type { AccountCalls } from './account';
import type { AdCalls } from './ad';
import type { AdminPlatformCalls } from './admin-platform';
import type { AdminReviewCalls } from './admin-review';
import type { AdminVerificationCalls } from './admin-verification';
import type { CardCalls } from './card';
import type { ChatCalls } from './chat';
import type { CompanyCalls } from './company';
import type { Repeat } from './contract';
import type { CourseCalls } from './course';
import type { CourseManagementCalls } from './course-management';
import type { DeviceLinkCalls } from './device-link';
import type { EarningsCalls } from './earnings';
import type { EmojiCalls } from './emoji';
import type { ExploreCalls } from './explore';
import type { FilterCalls } from './filter';
import type { HistoryCalls } from './history';
import type { InsightsCalls } from './insights';
import type { JoiningCalls } from './joining';
import type { LogCalls } from './log';
import type { MediaCalls } from './media';
import type { MemberCalls } from './member';
import type { MessageCalls } from './message';
import type { PaidCalls } from './paid';
import type { PollCalls } from './poll';
import type { PricingCalls } from './pricing';
import type { PrivateRequestCalls } from './private-request';
import type { ReportCalls } from './report';
import type { SecurityCalls } from './security';
import type { SignInCalls } from './sign-in';
import type { SignalCalls } from './signal';
import type { StorageCalls } from './storage';
import type { UserCalls } from './user';
import type { VerificationCalls } from './verification';
import type { VoiceCalls } from './voice';
import type { WalletCalls } from './wallet';

interface Question {
  query?: object;
  answer: unknown;
}
interface Change extends Question {
  body?: object;
}
/** Changing calls that lack `repeat`. The compiler's error names them. */
type Unrepeated<Entries> = {
  [Name in keyof Entries]: Name extends `GET ${string}`
    ? never
    : Entries[Name] extends { repeat: Repeat }
      ? never
      : Name;
}[keyof Entries];
type Contract<
  Entries extends { [Name in keyof Entries]: Change },
  _Offenders extends never,
> = Entries;

/**
 * Every call of the server: its parameters, its answer and how it may be repeated. The local
 * server's routes and the app's calls are typed by it: `ask('GET /chats/:id/filters', { id })`.
 */
export type Calls = Contract<AllCalls, Unrepeated<AllCalls>>;

interface AllCalls
  extends
    AcademyCalls,
    AccessCalls,
    AccountCalls,
    AdCalls,
    AdminPlatformCalls,
    AdminReviewCalls,
    AdminVerificationCalls,
    CardCalls,
    ChatCalls,
    CompanyCalls,
    CourseCalls,
    CourseManagementCalls,
    DeviceLinkCalls,
    EarningsCalls,
    EmojiCalls,
    ExploreCalls,
    FilterCalls,
    HistoryCalls,
    InsightsCalls,
    JoiningCalls,
    LogCalls,
    MediaCalls,
    MemberCalls,
    MessageCalls,
    PaidCalls,
    PollCalls,
    PricingCalls,
    PrivateRequestCalls,
    ReportCalls,
    SecurityCalls,
    SignInCalls,
    SignalCalls,
    StorageCalls,
    UserCalls,
    VerificationCalls,
    VoiceCalls,
    WalletCalls {}

export type CallName = keyof Calls;
export type AnswerOf<Name extends CallName> = Calls[Name]['answer'];

/** The names of a path's parameters, such as "id" in `/chats/:id`. */
export type NamesIn<Path> = Path extends `${string}:${infer Name}/${infer Rest}`
  ? Name | NamesIn<Rest>
  : Path extends `${string}:${infer Name}`
    ? Name
    : never;

type Part<Entry, Name extends 'query' | 'body'> = Entry extends { [Key in Name]: infer Value }
  ? object extends Value
    ? { [Key in Name]?: Value }
    : { [Key in Name]: Value }
  : unknown;

/** A call's arguments: path parameters by name, query and body. */
export type Given<Name extends CallName> = { [Key in NamesIn<Name>]: string | number } & Part<
  Calls[Name],
  'query'
> &
  Part<Calls[Name], 'body'>;

type CallRepeated<How extends Repeat> = {
  [Name in CallName]: Calls[Name] extends { repeat: How } ? Name : never;
}[CallName];

/** Calls that are repeated only after a check whether the first one worked. */
export type DoubtfulCall = CallRepeated<'after a look'>;

/** Calls that are repeated until there is an answer. */
export type PressedCall = CallRepeated<'until answered'>;

/** The calls that change something and may simply be sent again. */
export type RepeatableCall = Exclude<CallName, DoubtfulCall | `GET ${string}`>;
