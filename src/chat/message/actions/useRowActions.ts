import { useMessageContext } from '../MessageContext';

/** Returns the chat's handlers, bound to the row's message, for use in menus. */
export function useRowActions() {
  const { message, onDelete, onRecall, onRetry, onQuote } = useMessageContext();
  return {
    messageId: message.id,
    onDelete,
    onRecall,
    onRetry,
    onQuote: onQuote && (() => onQuote(message)),
  };
}
