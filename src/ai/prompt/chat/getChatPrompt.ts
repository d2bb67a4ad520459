import type { Contact, MomentItem, UserProfile } from '@/model';
import type { RoleActionKindWithDailyLimit } from '../limitedActions';
import { buildTransferPricingContext } from '../money/transferPricing';
import { AI_BEHAVIOR_CONFIG } from '../behaviorConfig';
import { buildConstraints } from '../constraints';
import { describeMemories } from '../describeMemories';
import { buildPendingEventsSection, type PendingMomentEvent } from '../pendingMomentEvents';
import { DEFAULT_REPLY_LANGUAGE_CODE } from '../replyLanguage';
import { buildActionsSection } from './actionsSection';
import { buildOutputRules } from './outputRules';
import { buildRoleAndUserSection } from './contextSection';
import { describeRecentMoments } from './promptMoments';
import { chooseReplyRequirements, type ReplyRequirements } from './promptRequirements';

/** A sticker that the prompt offers to the role. */
export interface PromptSticker {
  id: string;
  name: string;
}

export interface ChatPromptOptions {
  contact?: Partial<Contact>;
  profile?: Partial<UserProfile>;
  /** The moments (posts in the feed) of all authors, oldest first. */
  moments?: readonly MomentItem[];
  remoteStickerListForAI?: readonly PromptSticker[];
  /**
   * Whether to always include moments (posts in the feed). By default, only prompts with
   * `isAsyncTurn` include them.
   */
  includeMoments?: boolean;
  /**
   * Whether the model writes more than the reply, such as new memories and reactions to moments
   * (posts in the feed). The code calls such a reply an "async turn".
   */
  isAsyncTurn?: boolean;
  pendingEvents?: readonly PendingMomentEvent[];
  currentTapSuffix?: string;
  /** Actions that have reached their daily limit. */
  rateLimitedTypes?: ReadonlySet<RoleActionKindWithDailyLimit>;
  isFirstAsyncTurnToday?: boolean;
  /** Whether the chat history in the request contains a message that the role has recalled. */
  hasRecalledInConversation?: boolean;
  currencyCode?: string;
}

function pickRandomStickers(stickers: readonly PromptSticker[]): PromptSticker[] {
  const remaining = [...stickers];
  const count = Math.min(remaining.length, AI_BEHAVIOR_CONFIG.STICKER_RANDOM_COUNT);
  if (count === remaining.length) return remaining;
  return Array.from({ length: count }, () => {
    const [picked] = remaining.splice(Math.floor(Math.random() * remaining.length), 1);
    return picked!;
  });
}

function describeStickers(stickers: readonly PromptSticker[] = []): string {
  const picked = pickRandomStickers(stickers).map(({ id, name }) => ({ id, name }));
  return picked.length > 0 ? `### 可用表情列表\n${JSON.stringify(picked)}` : '';
}

function buildChatContextSection(
  options: ChatPromptOptions,
  requirements: ReplyRequirements,
): string {
  const { contact, remoteStickerListForAI, pendingEvents = [], currencyCode } = options;
  const summary = contact?.autoSummary?.summary;
  const events = buildPendingEventsSection(pendingEvents);
  const parts = [
    requirements.offeredTypes.includes('transfer') && buildTransferPricingContext(currencyCode),
    requirements.offeredTypes.includes('sticker') && describeStickers(remoteStickerListForAI),
    summary && `### 对话概要\n${summary}`,
    events && `### 待处理事件\n${events}`,
  ].filter(Boolean);
  return parts.length > 0 ? `## 其他信息\n${parts.join('\n\n')}` : '';
}

/**
 * Builds the system prompt of a 1:1 chat: the output format, the available actions, the role and
 * the user.
 */
export function getChatPrompt(options: ChatPromptOptions): string {
  const { contact = {}, profile, moments, isAsyncTurn = false } = options;
  const requirements = chooseReplyRequirements({
    contact,
    isAsyncTurn,
    pendingEvents: options.pendingEvents ?? [],
    rateLimitedTypes: options.rateLimitedTypes ?? new Set(),
    isFirstAsyncTurnToday: options.isFirstAsyncTurnToday ?? false,
    hasRecalledInConversation: options.hasRecalledInConversation ?? false,
  });
  const constraints = buildConstraints(
    contact.disableActionDescription,
    contact.languageCode ?? DEFAULT_REPLY_LANGUAGE_CODE,
  );
  const includedMoments = isAsyncTurn || options.includeMoments ? moments : undefined;

  return [
    buildOutputRules(contact.name ?? '', requirements, constraints),
    buildActionsSection(requirements),
    buildRoleAndUserSection({
      contact,
      profile,
      memories: describeMemories(contact),
      userMoments: describeRecentMoments(includedMoments, profile?.id ?? ''),
      roleMoments: describeRecentMoments(includedMoments, contact.id ?? ''),
      tapSuffix: options.currentTapSuffix,
      isAsyncTurn,
    }),
    buildChatContextSection(options, requirements),
  ]
    .filter(Boolean)
    .join('\n\n');
}
