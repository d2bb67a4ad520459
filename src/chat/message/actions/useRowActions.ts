import { useMessageContext } from '../MessageContext';

/** What the chat lets the user do with the row's message, as a menu takes it. */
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
