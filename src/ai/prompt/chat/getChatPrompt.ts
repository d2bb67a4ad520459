import type { Contact, MomentItem, UserProfile } from '@/model';
import { buildConstraints } from '../constraints';
import { describeMemories } from '../describeMemories';
import type { RoleActionKindWithDailyLimit } from '../limitedActions';
import { buildTransferPricingContext } from '../money/transferPricing';
import { buildPendingEventsSection, type PendingMomentEvent } from '../pendingMomentEvents';
import { DEFAULT_REPLY_LANGUAGE_CODE } from '../replyLanguage';
import { buildActionsSection } from './actionsSection';
import { buildRoleAndUserSection } from './contextSection';
import { buildOutputRules } from './outputRules';
import { describeRecentMoments } from './promptMoments';
import { chooseReplyRequirements } from './promptRequirements';
import { describeStickers, type PromptSticker } from './promptStickers';

export interface ChatPromptOptions {
  contact: Partial<Contact>;
  profile: Partial<UserProfile>;
  /** The moments (posts in the feed) of all authors, oldest first. */
  moments?: readonly MomentItem[];
  /** Whether to include moments even if `isAsyncTurn` is false. */
  includeMoments?: boolean;
  remoteStickerListForAI?: readonly PromptSticker[];
  /**
   * Whether the model writes more than the reply, such as new memories and reactions to moments
   * (posts in the feed). The code calls such a reply an "async turn".
   */
  isAsyncTurn?: boolean;
  isFirstAsyncTurnToday?: boolean;
  /** The text after "X nudged Y", which the role may change in an async turn. */
  currentTapSuffix?: string;
  pendingEvents?: readonly PendingMomentEvent[];
  /** Actions that have reached their daily limit. */
  rateLimitedTypes?: ReadonlySet<RoleActionKindWithDailyLimit>;
  /** Whether the chat history in the request contains a message that the role has recalled. */
  hasRecalledInConversation?: boolean;
  currencyCode?: string;
}

/**
 * Builds the system prompt of a 1:1 chat: the output format, the available actions, the role and
 * the user.
 */
export function getChatPrompt({
  contact,
  profile,
  moments = [],
  includeMoments = false,
  remoteStickerListForAI = [],
  isAsyncTurn = false,
  isFirstAsyncTurnToday = false,
  currentTapSuffix,
  pendingEvents = [],
  rateLimitedTypes = new Set(),
  hasRecalledInConversation = false,
  currencyCode,
}: ChatPromptOptions): string {
  const requirements = chooseReplyRequirements({
    contact,
    isAsyncTurn,
    pendingEvents,
    rateLimitedTypes,
    isFirstAsyncTurnToday,
    hasRecalledInConversation,
  });
  const constraints = buildConstraints(
    contact.disableActionDescription,
    contact.languageCode ?? DEFAULT_REPLY_LANGUAGE_CODE,
  );
  const includedMoments = isAsyncTurn || includeMoments ? moments : [];
  const roleAndUser = buildRoleAndUserSection({
    contact,
    profile,
    memories: describeMemories(contact),
    userMoments: describeRecentMoments(includedMoments, profile.id ?? ''),
    roleMoments: describeRecentMoments(includedMoments, contact.id ?? ''),
    tapSuffix: currentTapSuffix,
    isAsyncTurn,
  });

  const { offeredTypes } = requirements;
  const summary = contact.autoSummary?.summary;
  const events = buildPendingEventsSection(pendingEvents);
  const otherInfo = [
    offeredTypes.includes('transfer') && buildTransferPricingContext(currencyCode),
    offeredTypes.includes('sticker') && describeStickers(remoteStickerListForAI),
    summary && `### 对话概要\n${summary}`,
    events && `### 待处理事件\n${events}`,
  ].filter(Boolean);

  const sections = [
    buildOutputRules(contact.name ?? '', requirements, constraints),
    buildActionsSection(requirements),
    roleAndUser,
  ];
  if (otherInfo.length > 0) sections.push(`## 其他信息\n${otherInfo.join('\n\n')}`);
  return sections.join('\n\n');
}
