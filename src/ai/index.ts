export * from './jobs/audioJobs';
export * from './jobs/billTitles';
export * from './jobs/completionJob';
export {
  normalizeAiMessages,
  type CompletionJobType,
  type AiRequestMessage,
} from './jobs/completionRequest';
export { getFailureMessage } from './jobs/getFailureMessage';
export {
  AuditRejectError,
  getLoggableReason,
  isAuditRejectError,
  isNonRetryableJobError,
} from './jobs/jobErrors';
export * from './jobs/pollResult';
export * from './jobs/sensitiveWords';
export * from './jobs/recognitionJobs';
export * from './memories';
export * from './pending';
export { syncBlockedStateToServer } from './pipeline/blocking/blockedState';
export { getUnblockDecision, type UnblockDecision } from './pipeline/blocking/unblockDecision';
export * from './pipeline/messageUtils';
export {
  deriveReplyMessageId,
  hasThisDeviceReceivedReply,
} from './pipeline/delivery/replyMessageIds';
export * from './pipeline/delivery/chatConstants';
export { undisplayedMessageIds } from './pipeline/delivery/undisplayedMessageIds';
export * from './pipeline/delivery/createMessage';
export { deleteMessagesFromAllSources } from './pipeline/delivery/deleteMessagesFromAllSources';
export { isAwaitingModeration } from './pipeline/delivery/isAwaitingModeration';
export { applyInactiveAssistantMessageToListState } from './pipeline/delivery/chatListState';
export * from './pipeline/delivery/messageDelays';
export * from './pipeline/delivery/parseUserMessageContent';
export { shouldWaitBeforeGenerate } from './pipeline/delivery/shouldWaitBeforeGenerate';
export { getVoiceGuideInfo } from './pipeline/delivery/voiceGuide';
export { cleanupDraftPoolData } from './pipeline/effects/momentDrafts';
export { addRoleMemory } from './pipeline/effects/addRoleMemory';
export { updateRoleStatusAndSendAnalytics } from './pipeline/effects/replyEffects';
export { useUpdateStatus, type ReplyEffectHandlers } from './pipeline/effects/useUpdateStatus';
export * from './pipeline/interruptedUploads';
export { cleanupRateLimitData } from './pipeline/limits/dailyRecord';
export { cleanupPendingEventsData } from './pipeline/moments/pendingMomentEvents';
export { generateReply } from './pipeline/run/generateReply';
export * from './pipeline/run/generationGuard';
export { handleGenerateFixedRedPacket } from './pipeline/run/handleGenerateFixedRedPacket';
export { handleRecallReaction } from './pipeline/run/handleRecallReaction';
export { isFinalReplyOutcome } from './pipeline/run/isFinalReplyOutcome';
export * from './pipeline/run/repliesToRecalledMessages';
export * from './pipeline/transfers';
export type * from './pipeline/types';
export { useAIGeneration } from './pipeline/useAIGeneration';
export * from './prompt/limitedActions';
export * from './prompt/behaviorConfig';
export { buildBubbleChangePrompt } from './prompt/bubbleChangePrompt';
export { MESSAGE_TYPES } from './prompt/chat/actionDocs';
export * from './prompt/chat/buildChatCompletionRequest';
export * from './prompt/chat/getChatPrompt';
export { filterUserMoments } from './prompt/chat/promptMoments';
export type { PromptSticker } from './prompt/chat/promptStickers';
export * from './prompt/constraints';
export { describeMemories } from './prompt/describeMemories';
export * from './prompt/displayedTypes';
export * from './prompt/frequency';
export * from './prompt/history/formatPromptHistoryContent';
export * from './prompt/history/giftDescriptions';
export * from './prompt/history/promptHistory';
export * from './prompt/history/segmentedWindow';
export * from './prompt/history/transformMessagesForAI';
export * from './prompt/immersive';
export * from './prompt/lines';
export * from './prompt/money/currency';
export * from './prompt/money/transferPricing';
export * from './prompt/pendingMomentEvents';
export * from './prompt/promptTime';
export * from './prompt/replyLanguage';
export * from './prompt/systemInstruction';
export * from './recall';
export * from './red-packets';
export * from './reply/aiFixJson';
export * from './reply/applyVoiceAndNudgeSettingsToReply';
export * from './reply/parseAIResponse';
export { parseModelReply } from './reply/parseModelReply';
export * from './reply/replyAction';
export * from './reply/replyBehaviours';
export * from './reply/robustParseToArray';
export * from './reply/stickerActions';
export * from './reply/tapActions';
export * from './reply/transferActions';
export * from './reply/uiMessages';
export * from './stickers';
export * from './proactive/blocked';
