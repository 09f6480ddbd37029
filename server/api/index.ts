import type { Route } from '../router';
import { academyRoutes } from './academy';
import { accessRoutes } from './access';
import { accountRoutes } from './account';
import { adRoutes } from './ad';
import { adminAdRoutes } from './admin-ads';
import { adminMoneyRoutes } from './admin-money';
import { adminPlatformRoutes } from './admin-platform';
import { adminPricingRoutes } from './admin-pricing';
import { adminReviewRoutes } from './admin-review';
import { adminStorageRoutes } from './admin-storage';
import { adminVerificationRoutes } from './admin-verification';
import { cardRoutes } from './card';
import { chatRoutes } from './chat';
import { companyRoutes } from './company';
import { courseRoutes } from './course';
import { courseManagementRoutes } from './course-management';
import { deviceLinkRoutes } from './device-link';
import { earningsRoutes } from './earnings';
import { emailRoutes } from './email';
import { emojiRoutes } from './emoji';
import { exploreRoutes } from './explore';
import { fileRoutes } from './file';
import { filterRoutes } from './filter';
import { historyRoutes } from './history';
import { insightsRoutes } from './insights';
import { joiningRoutes } from './joining';
import { lessonUploadRoutes } from './lesson-upload';
import { logRoutes } from './log';
import { mediaRoutes } from './media';
import { memberRoutes } from './member';
import { messageRoutes } from './message';
import { paidRoutes } from './paid';
import { paymentRoutes } from './payment';
import { pollRoutes } from './poll';
import { privateRequestRoutes } from './private-request';
import { reactionRoutes } from './reaction';
import { readingRoutes } from './reading';
import { reportRoutes } from './report';
import { scheduledRoutes } from './scheduled';
import { securityRoutes } from './security';
import { settingsRoutes } from './settings';
import { type Mailbox, signInRoutes } from './sign-in';
import { signalRoutes } from './signal';
import { supportRoutes } from './support';
import { transferRoutes } from './transfer';
import { userRoutes } from './user';
import { verificationRoutes } from './verification';
import { voiceRoutes } from './voice';
import { walletRoutes } from './wallet';

/** All routes of the server. The first match wins. */
export const routesFor = (mailbox: Mailbox): Route[] => [
  ...signInRoutes(mailbox),
  ...emailRoutes(mailbox),
  ...accountRoutes,
  ...userRoutes,
  ...deviceLinkRoutes,
  ...chatRoutes,
  ...transferRoutes(mailbox),
  ...settingsRoutes,
  ...filterRoutes,
  ...historyRoutes,
  ...readingRoutes,
  ...messageRoutes,
  ...scheduledRoutes,
  ...reactionRoutes,
  ...pollRoutes,
  ...signalRoutes,
  ...mediaRoutes,
  ...fileRoutes,
  ...emojiRoutes,
  ...cardRoutes,
  ...adRoutes,
  ...privateRequestRoutes,
  ...supportRoutes,
  ...voiceRoutes,
  ...exploreRoutes,
  ...companyRoutes,
  ...joiningRoutes,
  ...verificationRoutes,
  ...memberRoutes,
  ...reportRoutes,
  ...paidRoutes,
  ...paymentRoutes,
  ...academyRoutes,
  ...accessRoutes,
  ...walletRoutes,
  ...earningsRoutes,
  ...adminMoneyRoutes,
  ...adminPricingRoutes,
  ...adminAdRoutes,
  ...adminStorageRoutes,
  ...logRoutes,
  ...securityRoutes,
  ...insightsRoutes,
  ...adminReviewRoutes,
  ...adminPlatformRoutes,
  ...adminVerificationRoutes,
  ...courseRoutes,
  ...courseManagementRoutes,
  ...lessonUploadRoutes,
];
