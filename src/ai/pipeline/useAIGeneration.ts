import { useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { getChatReplies } from './run/ChatReplies';
import { generateReply } from './run/generateReply';
import { handleGenerateFixedRedPacket } from './run/handleGenerateFixedRedPacket';
import { handleRecallReaction } from './run/handleRecallReaction';
import type { ReplyFailure } from './run/replyFailure';
import { retryReply } from './run/retryReply';
import { loadStickers } from './stickers/replyStickers';
import type {
  GenerateOptions,
  OpenChatReplyInput,
  RecalledUserMessage,
  ReplyControls,
} from './types';

const LOAD_STICKERS_DELAY_MS = 300;

/**
 * Connects an open chat to the replies of its role. The returned functions request replies, and
 * stay the same between renders. Replies continue in the background when the chat is closed.
 */
export function useAIGeneration(input: OpenChatReplyInput): ReplyControls {
  const contactId = input.contact?.id ?? '';
  const [failure, setFailure] = useState<ReplyFailure | null>(null);

  // The functions below never change, so they read the input of the latest render. If the screen has
  // switched to another chat in the meantime, they act on that chat.
  const latest = useRef(input);
  useLayoutEffect(() => {
    latest.current = input;
  });

  useEffect(() => {
    // Load the stickers only after the chat has been rendered, because no reply needs them earlier.
    const timer = setTimeout(() => void loadStickers(), LOAD_STICKERS_DELAY_MS);
    return () => clearTimeout(timer);
  }, []);

  useEffect(() => {
    if (!contactId) return undefined;
    const close = getChatReplies(contactId).open({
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

  const operations = useMemo(
    () => ({
      handleGenerate: (options?: GenerateOptions) => generateReply(latest.current, options),
      handleGenerateFixedRedPacket: (activityId: string) =>
        handleGenerateFixedRedPacket(latest.current, activityId),
      handleRecallReaction: (recall: RecalledUserMessage) =>
        handleRecallReaction(latest.current, recall),
      retryMessage: () => retryReply(latest.current),
      clearErrorMsg: () => setFailure(null),
    }),
    [],
  );

  return {
    ...operations,
    errorMsg: failure && !failure.isPersonaRefused ? failure.message : null,
    auditErrorMsg: failure?.isPersonaRefused ? failure.message : null,
    hasRetryFailed: Boolean(failure?.isRetry),
  };
}
