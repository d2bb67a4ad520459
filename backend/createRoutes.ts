/*
 * Joins the routes of the backend's areas, from sign-in to web pages, into one flat array. Each
 * factory returns an array of routes, which is spread into the result in the order written here.
 * Most factories receive the shared context, so they work with one database, clock and set of
 * settings; a few, such as those for the shop and the announcements, take no arguments. Only the
 * call routes also receive the active calls. Seeding comes first, and the testing flag decides
 * whether the fault routes are part of the list.
 */
import { createCompletionRoutes } from './ai/completions';
import { createModelChoiceRoutes } from './ai/modelChoices';
import { createModerationRoutes } from './ai/moderation';
import { createMediaRecognitionRoutes } from './ai/mediaRecognition';
import { createAnnouncementRoutes } from './announcements/routes';
import { createAuthRoutes } from './auth/routes';
import { createRoleRoutes } from './bots/routes';
import type { ActiveCalls } from './calls/ActiveCalls';
import { createCallRoutes } from './calls/routes';
import { createFavoriteRoutes } from './chat/favorites';
import { createGroupRoutes } from './chat/groups';
import { createMemoryRoutes } from './chat/memories';
import { createChatRoutes } from './chat/routes';
import { createCommunityRoutes } from './community/routes';
import { createConfigRoutes } from './config/routes';
import type { BackendContext } from './context';
import { createCreatorRoutes } from './creators/routes';
import { createCallMinuteRoutes } from './economy/callMinutes';
import { createChatTopicRoutes } from './data-proxy/routes';
import { createDailyCheckInRoutes } from './economy/dailyCheckIn';
import { createInvitationRoutes } from './economy/invitations';
import { createLimitedTimeCheckInRoutes } from './economy/limitedCheckIn';
import { createRedPacketRoutes } from './economy/redPackets';
import { createEconomyRoutes } from './economy/routes';
import { createFaultInjectionRoutes } from './faults/routes';
import { createFileRoutes } from './files/routes';
import { createGiftRoutes } from './gifts/routes';
import type { Route } from './http/route';
import { addSeedCreators } from './seed/creators';
import { createWebPageRoutes } from './pages/routes';
import { createSpeechRoutes } from './speech/routes';
import { createStickerRoutes } from './stickers/routes';
import { createShopRoutes } from './store/routes';
import { createRoleTemplateRoutes } from './templates/routes';
import { createTranslationRoutes } from './translate/routes';
import { createUserRoutes } from './user/routes';
import { createVoiceRoutes } from './voices/routes';

/**
 * Passes `context` and `calls` on without copying them, so a later change, such as an advanced
 * clock, is visible wherever the same object is used. A second call would run the seeding again
 * and return a new array.
 */
export function createRoutes(context: BackendContext, calls: ActiveCalls): Route[] {
  // Runs before the first factory is called. If it throws, no routes are returned.
  addSeedCreators(context);
  // Without `testing`, the last entry spreads an empty array, so the fault routes are not in the
  // list at all. `createCreatorRoutes` checks the same flag for its own test routes.
  return [
    ...createAuthRoutes(context),
    ...createUserRoutes(context),
    ...createRoleRoutes(context),
    ...createCreatorRoutes(context),
    ...createCommunityRoutes(context),
    ...createRoleTemplateRoutes(context),
    ...createChatRoutes(context),
    ...createGroupRoutes(context),
    ...createMemoryRoutes(context),
    ...createFavoriteRoutes(context),
    ...createCompletionRoutes(context),
    ...createMediaRecognitionRoutes(context),
    ...createModelChoiceRoutes(),
    ...createModerationRoutes(),
    ...createTranslationRoutes(context),
    ...createSpeechRoutes(context),
    ...createVoiceRoutes(context),
    ...createCallRoutes(context, calls),
    ...createFileRoutes(context),
    ...createStickerRoutes(context),
    ...createShopRoutes(),
    ...createEconomyRoutes(context),
    ...createCallMinuteRoutes(context),
    ...createDailyCheckInRoutes(context),
    ...createInvitationRoutes(context),
    ...createGiftRoutes(context),
    ...createRedPacketRoutes(context),
    ...createLimitedTimeCheckInRoutes(context),
    ...createAnnouncementRoutes(),
    ...createChatTopicRoutes(),
    ...createConfigRoutes(),
    ...createWebPageRoutes(context),
    ...(context.testing ? createFaultInjectionRoutes(context) : []),
  ];
}
