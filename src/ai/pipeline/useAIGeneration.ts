import { useEffect, useLayoutEffect, useState } from 'react';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import { getActiveChatReplies } from './run/ChatReplyManager';
import { generateReply } from './run/generateReply';
import { handleGenerateFixedRedPacket } from './run/handleGenerateFixedRedPacket';
import { handleRecallReaction } from './run/handleRecallReaction';
import type { ReplyFailure } from './run/replyFailure';
import { retryReply } from './run/retryReply';
import { loadStickerCatalogue } from './stickers/replyStickers';
import type {
  GenerateOptions,
  MessageRecalledByUserEvent,
  ReplyInputForOpenChat,
  RoleReplyFunctions,
} from './types';

const LOAD_STICKERS_DELAY_MS = 300;

/**
 * Connects an open chat to the replies of its role. The returned functions request replies, and
 * stay the same between renders. Replies continue in the background when the chat is closed.
 */
export function useAIGeneration(input: ReplyInputForOpenChat): RoleReplyFunctions {
  const contactId = input.contact?.id;
  const [failure, setFailure] = useState<ReplyFailure | null>(null);
  const screen = useStableCallbacks({ ...input.stateHandlers, showFailure: setFailure });

  // Use a layout effect, so that the previous chat closes before `screen` calls the functions of
  // the new chat. Otherwise, a message of the previous role could appear in the new chat.
  useLayoutEffect(() => {
    if (!contactId) return undefined;
    const close = getActiveChatReplies(contactId).open(screen);
    return () => {
      close();
      setFailure(null);
    };
  }, [contactId, screen]);

  useEffect(() => {
    // Load the stickers only after the chat has been rendered, because no reply needs them earlier.
    const timer = setTimeout(() => void loadStickerCatalogue(), LOAD_STICKERS_DELAY_MS);
    return () => clearTimeout(timer);
  }, []);

  const requests = useStableCallbacks({
    handleGenerate: (options?: GenerateOptions) => generateReply(input, options),
    handleGenerateFixedRedPacket: (campaignId: string) =>
      handleGenerateFixedRedPacket(input, campaignId),
    handleRecallReaction: (recall: MessageRecalledByUserEvent) =>
      handleRecallReaction(input, recall),
    retryMessage: () => retryReply(input),
    clearErrorMsg: () => setFailure(null),
  });
  return {
    ...requests,
    errorMsg: failure && !failure.isPersonaRefused ? failure.message : null,
    auditErrorMsg: failure?.isPersonaRefused ? failure.message : null,
    hasRetryFailed: Boolean(failure?.isRetry),
  };
}
