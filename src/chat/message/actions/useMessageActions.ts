import { useMessageContext } from '../MessageContext';

/** Returns the actions of the row's message that most menus offer. */
export function useMessageActions() {
  const { message, onDelete, onRecall, onRetry, onQuote } = useMessageContext();
  return {
    onDelete,
    onRecall,
    onRetry,
    onQuote: onQuote && (() => onQuote(message)),
  };
}
