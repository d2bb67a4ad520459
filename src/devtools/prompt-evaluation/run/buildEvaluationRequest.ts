import {
  buildChatCompletionRequest,
  getLastMessageType,
  hasAssistantRecalledInMessages,
  normalizeAiMessages,
} from '@/ai';
import type { ChatConfig } from '@/model';
import type { PromptEvaluationCase } from '../cases/PromptEvaluationCase';
import type { PromptEvaluationRequest } from '../report/PromptEvaluationReport';

/** Builds the request that the app would send in a real chat with the same messages. */
export function buildEvaluationRequest(
  { contact, profile, moments, stickers, settings, ...chat }: PromptEvaluationCase,
  config: Pick<ChatConfig, 'routingKey'>,
): PromptEvaluationRequest {
  const history = chat.messages.slice(-settings.memoryCount);
  const { systemPrompt, messages } = buildChatCompletionRequest({
    messages: history,
    contact,
    profile,
    moments,
    remoteStickerListForAI: stickers,
    isAsyncTurn: settings.isAsyncTurn,
    pendingEvents: settings.pendingEvents,
    rateLimitedTypes: new Set(settings.rateLimitedTypes),
    isFirstAsyncTurnToday: settings.isFirstAsyncTurnToday,
    hasRecalledInConversation: hasAssistantRecalledInMessages(history),
    extraContext: settings.extraContext,
  });
  return {
    messages: normalizeAiMessages(messages),
    type: getLastMessageType(history, ['transfer', 'red_packet']),
    routingKey: settings.routingKey || config.routingKey || 'auto',
    systemPrompt,
  };
}
