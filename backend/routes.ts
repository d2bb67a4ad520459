import { completionRoutes } from './ai/completions';
import { tidyJobs } from './ai/jobs';
import { modelChoiceRoutes } from './ai/modelChoices';
import { moderationRoutes } from './ai/moderation';
import { understandingRoutes } from './ai/understanding';
import { announcementRoutes } from './announcements/routes';
import { authRoutes } from './auth/routes';
import { botRoutes } from './bots/routes';
import { favoriteRoutes } from './chat/favorites';
import { memoryRoutes } from './chat/memories';
import { chatRoutes } from './chat/routes';
import { configRoutes } from './config/routes';
import type { Context } from './context';
import { creatorRoutes } from './creators/routes';
import { limitedCheckInRoutes } from './economy/limitedCheckIn';
import { redPacketRoutes } from './economy/redPackets';
import { economyRoutes } from './economy/routes';
import { faultRoutes } from './faults/routes';
import { fileRoutes } from './files/routes';
import type { Route } from './http/route';
import { addFirstCreator } from './seed/creators';
import { pageRoutes } from './pages/routes';
import { stickerRoutes } from './stickers/routes';
import { userRoutes } from './user/routes';

export function routes(context: Context): Route[] {
  tidyJobs(context);
  addFirstCreator(context);
  return [
    ...authRoutes(context),
    ...userRoutes(context),
    ...botRoutes(context),
    ...creatorRoutes(context),
    ...chatRoutes(context),
    ...memoryRoutes(context),
    ...favoriteRoutes(context),
    ...completionRoutes(context),
    ...understandingRoutes(context),
    ...modelChoiceRoutes(),
    ...moderationRoutes(),
    ...fileRoutes(context),
    ...stickerRoutes(context),
    ...economyRoutes(context),
    ...redPacketRoutes(context),
    ...limitedCheckInRoutes(context),
    ...announcementRoutes(),
    ...configRoutes(),
    ...pageRoutes(),
    ...(context.testing ? faultRoutes(context) : []),
  ];
}
