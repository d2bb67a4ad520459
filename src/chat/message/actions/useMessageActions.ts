import { useMessageContext } from '../MessageContext';

/** Returns the functions that delete, recall, retry and quote the row's message. Used by menus. */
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
