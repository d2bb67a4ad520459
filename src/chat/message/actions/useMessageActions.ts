import { useMessageContext } from '../MessageContext';

/** Returns the functions for the menu of a message row: delete, recall, retry and quote. */
export function useMessageActions() {
  const { message, onDelete, onRecall, onRetry, onQuote } = useMessageContext();
  return {
    messageId: message.id,
    onDelete,
    onRecall,
    onRetry,
    onQuote: onQuote && (() => onQuote(message)),
  };
}
