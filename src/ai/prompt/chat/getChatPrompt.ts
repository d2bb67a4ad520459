import type { Contact, MomentItem, UserProfile } from '@/model';
import type { LimitedActionKind } from '../actionLimits';
import { buildTransferPricingContext } from '../money/transferPricing';
import { AI_BEHAVIOR_CONFIG } from '../behaviorConfig';
import { buildConstraints } from '../constraints';
import { describeMemories } from '../describeMemories';
import { buildPendingEventsSection, type PendingMomentEvent } from '../pendingEvents';
import { DEFAULT_REPLY_LANGUAGE_CODE } from '../replyLanguage';
import { buildActionsSection } from './actionsSection';
import { buildAnswerRules } from './answerRules';
import { buildContextSection } from './contextSection';
import { describeRecentMoments } from './promptMoments';
import { planTurn, type TurnPlan } from './turnPlan';

/** A sticker as the model chooses it. */
export interface OfferedSticker {
  id: string;
  name: string;
}

export interface ChatPromptOptions {
  contact?: Partial<Contact>;
  profile?: Partial<UserProfile>;
  /** Everyone's, in the order of the feed. */
  moments?: readonly MomentItem[];
  remoteStickerListForAI?: readonly OfferedSticker[];
  /** Tells the user's moments although the role does not think in this turn. */
  includeMoments?: boolean;
  /** In this turn the role also thinks and reflects. */
  isAsyncTurn?: boolean;
  pendingEvents?: readonly PendingMomentEvent[];
  currentTapSuffix?: string;
  /** What the role has done often enough today. */
  rateLimitedTypes?: ReadonlySet<LimitedActionKind>;
  isFirstAsyncTurnToday?: boolean;
  /** The history that goes with this prompt holds a message that the role took back. */
  hasRecalledInConversation?: boolean;
  currencyCode?: string;
}

/** A few of many, chosen anew each time. */
function pickStickers(stickers: readonly OfferedSticker[]): OfferedSticker[] {
  const left = [...stickers];
  const count = Math.min(left.length, AI_BEHAVIOR_CONFIG.STICKER_RANDOM_COUNT);
  if (count === left.length) return left;
  return Array.from({ length: count }, () => {
    const [picked] = left.splice(Math.floor(Math.random() * left.length), 1);
    return picked!;
  });
}

function describeStickers(stickers: readonly OfferedSticker[] = []): string {
  const picked = pickStickers(stickers).map(({ id, name }) => ({ id, name }));
  return picked.length > 0 ? `### 可用表情列表\n${JSON.stringify(picked)}` : '';
}

function buildOtherInformation(options: ChatPromptOptions, plan: TurnPlan): string {
  const { contact, remoteStickerListForAI, pendingEvents = [], currencyCode } = options;
  const summary = contact?.autoSummary?.summary;
  const events = buildPendingEventsSection(pendingEvents);
  const parts = [
    plan.offeredTypes.includes('transfer') && buildTransferPricingContext(currencyCode),
    plan.offeredTypes.includes('sticker') && describeStickers(remoteStickerListForAI),
    summary && `### 对话概要\n${summary}`,
    events && `### 待处理事件\n${events}`,
  ].filter(Boolean);
  return parts.length > 0 ? `## 其他信息\n${parts.join('\n\n')}` : '';
}

/** The system prompt of a 1:1 chat: whom the model plays, and how it answers. */
export function getChatPrompt(options: ChatPromptOptions): string {
  const { contact = {}, profile, moments, isAsyncTurn = false } = options;
  const plan = planTurn({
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
  const toldMoments = isAsyncTurn || options.includeMoments ? moments : undefined;

  return [
    buildAnswerRules(contact.name ?? '', plan, constraints),
    buildActionsSection(plan),
    buildContextSection({
      contact,
      profile,
      memories: describeMemories(contact),
      userMoments: describeRecentMoments(toldMoments, profile?.id ?? ''),
      roleMoments: describeRecentMoments(toldMoments, contact.id ?? ''),
      tapSuffix: options.currentTapSuffix,
      isAsyncTurn,
    }),
    buildOtherInformation(options, plan),
  ]
    .filter(Boolean)
    .join('\n\n');
}
