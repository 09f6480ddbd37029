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

/**
 * Every call of the server and what it answers, written as the local server's routes are. Its routes must answer
 * so, and the app names the same types: `ask<MemberPageRecord>('GET', ...)`.
 */
export interface Calls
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

/** The app only hears that it was done. */
export type Done = Record<string, never>;

/** What `api` and `ask` may be told to expect: the answer of some call, or only parts of it where that is doubted. */
export type Expected = Partial<Calls[keyof Calls]> | null;
