import { useMessageContext } from '../MessageContext';

/** Returns the chat's handlers for the row's message, in the form that menus take. */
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
