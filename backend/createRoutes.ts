import { completionRoutes } from './ai/completions';
import { modelChoiceRoutes } from './ai/modelChoices';
import { moderationRoutes } from './ai/moderation';
import { understandingRoutes } from './ai/understanding';
import { announcementRoutes } from './announcements/routes';
import { authRoutes } from './auth/routes';
import { botRoutes } from './bots/routes';
import type { Calls } from './calls/Calls';
import { callRoutes } from './calls/routes';
import { favoriteRoutes } from './chat/favorites';
import { groupRoutes } from './chat/groups';
import { memoryRoutes } from './chat/memories';
import { chatRoutes } from './chat/routes';
import { communityRoutes } from './community/routes';
import { configRoutes } from './config/routes';
import type { Context } from './context';
import { creatorRoutes } from './creators/routes';
import { callMinuteRoutes } from './economy/callMinutes';
import { dataProxyRoutes } from './data-proxy/routes';
import { dailyCheckInRoutes } from './economy/dailyCheckIn';
import { invitationRoutes } from './economy/invitations';
import { limitedCheckInRoutes } from './economy/limitedCheckIn';
import { redPacketRoutes } from './economy/redPackets';
import { economyRoutes } from './economy/routes';
import { faultRoutes } from './faults/routes';
import { fileRoutes } from './files/routes';
import { giftRoutes } from './gifts/routes';
import type { Route } from './http/route';
import { addSeedCreators } from './seed/creators';
import { pageRoutes } from './pages/routes';
import { speechRoutes } from './speech/routes';
import { stickerRoutes } from './stickers/routes';
import { storeRoutes } from './store/routes';
import { templateRoutes } from './templates/routes';
import { translateRoutes } from './translate/routes';
import { userRoutes } from './user/routes';
import { voiceRoutes } from './voices/routes';

export function createRoutes(context: Context, calls: Calls): Route[] {
  addSeedCreators(context);
  return [
    ...authRoutes(context),
    ...userRoutes(context),
    ...botRoutes(context),
    ...creatorRoutes(context),
    ...communityRoutes(context),
    ...templateRoutes(context),
    ...chatRoutes(context),
    ...groupRoutes(context),
    ...memoryRoutes(context),
    ...favoriteRoutes(context),
    ...completionRoutes(context),
    ...understandingRoutes(context),
    ...modelChoiceRoutes(),
    ...moderationRoutes(),
    ...translateRoutes(context),
    ...speechRoutes(context),
    ...voiceRoutes(context),
    ...callRoutes(context, calls),
    ...fileRoutes(context),
    ...stickerRoutes(context),
    ...storeRoutes(),
    ...economyRoutes(context),
    ...callMinuteRoutes(context),
    ...dailyCheckInRoutes(context),
    ...invitationRoutes(context),
    ...giftRoutes(context),
    ...redPacketRoutes(context),
    ...limitedCheckInRoutes(context),
    ...announcementRoutes(),
    ...dataProxyRoutes(),
    ...configRoutes(),
    ...pageRoutes(context),
    ...(context.testing ? faultRoutes(context) : []),
  ];
}
