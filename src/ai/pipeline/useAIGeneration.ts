import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { getActiveChatReplies } from './run/ChatReplyManager';
import { generateReply } from './run/generateReply';
import { handleGenerateFixedRedPacket } from './run/handleGenerateFixedRedPacket';
import { handleRecallReaction } from './run/handleRecallReaction';
import type { ReplyFailure } from './run/replyFailure';
import { retryReply } from './run/retryReply';
import { loadStickersIntoCache } from './stickers/replyStickers';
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
  const contactId = input.contact?.id ?? '';
  const [failure, setFailure] = useState<ReplyFailure | null>(null);

  // The returned functions must stay the same between renders. Otherwise, the effects of the chat
  // screen would run again with each message. So the functions read the latest input from this ref.
  const latest = useRef(input);
  useLayoutEffect(() => {
    latest.current = input;
  });

  useEffect(() => {
    // Load the stickers only after the chat has been rendered, because no reply needs them earlier.
    const timer = setTimeout(() => void loadStickersIntoCache(), LOAD_STICKERS_DELAY_MS);
    return () => clearTimeout(timer);
  }, []);

  // Use a layout effect, because its cleanup closes the previous chat before `latest` is updated.
  // Otherwise, a message of the previous role could appear in the new chat.
  useLayoutEffect(() => {
    if (!contactId) return undefined;
    // Always call the newest `stateHandlers`, because the screen may pass new functions with each
    // render.
    const close = getActiveChatReplies(contactId).open({
      setStatus: (status) => latest.current.stateHandlers.setStatus(status),
      setMessages: (update) => latest.current.stateHandlers.setMessages(update),
      showMessage: (message) => latest.current.stateHandlers.showMessage(message),
      setUnreadMessageIds: (ids) => latest.current.stateHandlers.setUnreadMessageIds(ids),
      showFailure: setFailure,
    });
    return () => {
      close();
      setFailure(null);
    };
  }, [contactId]);

  const [operations] = useState(() => ({
    handleGenerate: (options?: GenerateOptions) => generateReply(latest.current, options),
    handleGenerateFixedRedPacket: (campaignId: string) =>
      handleGenerateFixedRedPacket(latest.current, campaignId),
    handleRecallReaction: (recall: MessageRecalledByUserEvent) =>
      handleRecallReaction(latest.current, recall),
    retryMessage: () => retryReply(latest.current),
    clearErrorMsg: () => setFailure(null),
  }));

  return { ...operations, ...getErrorState(failure) };
}

/**
 * Returns the error fields of the chat screen. `auditErrorMsg` is for role descriptions that
 * moderation has rejected, because the screen shows this error in a different way.
 */
const getErrorState = (
  failure: ReplyFailure | null,
): Pick<RoleReplyFunctions, 'errorMsg' | 'auditErrorMsg' | 'hasRetryFailed'> => ({
  errorMsg: failure && !failure.isPersonaRefused ? failure.message : null,
  auditErrorMsg: failure?.isPersonaRefused ? failure.message : null,
  hasRetryFailed: Boolean(failure?.isRetry),
});
