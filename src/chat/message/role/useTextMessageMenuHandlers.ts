import { hasBalanceOrShowToast } from '@/core/balance';
import { runInBackground } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { OFFICIAL_ASSISTANT_ID } from '@/model';
import { copyMessage } from '../actions/copyMessage';
import { useFavoriteToggle } from '../actions/useFavoriteToggle';
import { useMessageActions } from '../actions/useMessageActions';
import { openMessageEditor } from '../edit/editedMessage';
import type { MessageMenuHandlers } from '../menu/menuEntries';
import { useMessageContext } from '../MessageContext';
import { hasVoiceOrOpenVoiceChoice } from '../voice/hasVoiceOrOpenVoiceChoice';
import { showTranscript } from '../voice/transcriptVisibility';

/**
 * Returns a function that converts the text to a voice message, or undefined if the chat does not
 * support voice messages.
 */
function useConvertToVoiceMessage(content: string): (() => Promise<void>) | undefined {
  const { message, contact, convertToAudio } = useMessageContext();
  if (!convertToAudio) return undefined;
  return async () => {
    if (!hasVoiceOrOpenVoiceChoice(contact)) return;
    const signal = getSessionSignal();
    const hasBalance = await hasBalanceOrShowToast();
    if (!hasBalance || signal.aborted) return;
    // Store the voice message in the background, because the screen shows the message immediately.
    // If storing fails, the app tries again later.
    runInBackground(convertToAudio(message.id, { content }), {
      module: 'RoleTextMessage',
      operation: 'convertToAudio',
    });
    showTranscript(message.id);
  };
}

/** Returns the actions for the menu of a text message, except the translation. */
export function useTextMessageMenuHandlers(content: string): MessageMenuHandlers {
  const { message, contact } = useMessageContext();
  const { onDelete, onRetry, onQuote } = useMessageActions();
  const onToggleFavorite = useFavoriteToggle({ type: 'text', content });
  const onConvertToAudio = useConvertToVoiceMessage(content);
  const onCopy = () => copyMessage(content);
  // Users can only copy messages of the official assistant, or request another reply.
  if (contact?.id === OFFICIAL_ASSISTANT_ID) return { onCopy, onRetry };
  return {
    onCopy,
    onRetry,
    onDelete,
    onQuote,
    onConvertToAudio,
    onToggleFavorite,
    onEdit: () => openMessageEditor({ content, msgId: message.id }),
  };
}
