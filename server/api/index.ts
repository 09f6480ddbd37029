import type { Route } from '../router';
import { accountRoutes } from './account';
import { authRoutes, type Mailbox } from './auth';
import { callRoutes } from './calls';
import { contentRoutes } from './content';
import { deviceRoutes } from './devices';
import { discoveryRoutes } from './discovery';
import { emailRoutes } from './emails';
import { historyRoutes } from './history';
import { lessonRoutes } from './lessons';
import { mediaRoutes } from './media';
import { messageRoutes } from './messages';
import { peopleRoutes } from './people';
import { pollRoutes } from './polls';
import { reactionRoutes } from './reactions';
import { readingRoutes } from './reading';
import { reportRoutes } from './reports';
import { requestRoutes } from './requests';
import { settingsRoutes } from './settings';
import { signalRoutes } from './signals';
import { supportRoutes } from './support';

/** Every call that the server answers. The first that fits a path is taken. */
export const routesFor = (mailbox: Mailbox): Route[] => [
  ...authRoutes(mailbox),
  ...emailRoutes(mailbox),
  ...accountRoutes,
  ...historyRoutes,
  ...messageRoutes,
  ...reactionRoutes,
  ...pollRoutes,
  ...signalRoutes,
  ...readingRoutes,
  ...mediaRoutes,
  ...requestRoutes,
  ...supportRoutes,
  ...callRoutes,
  ...settingsRoutes,
  ...peopleRoutes,
  ...contentRoutes,
  ...lessonRoutes,
  ...reportRoutes,
  ...deviceRoutes,
  ...discoveryRoutes,
];
