import { useMessageContext } from '../MessageContext';

/** Returns the callbacks for common entries of a message's menu, such as "delete" and "quote". */
export function useMessageActions() {
  const { message, onDelete, onRecall, onRetry, onQuote } = useMessageContext();
  return {
    onDelete,
    onRecall,
    onRetry,
    onQuote: onQuote && (() => onQuote(message)),
  };
}
