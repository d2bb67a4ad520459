import { checkHasBalance } from '@/core/balance';
import { runInBackground } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { OFFICIAL_ASSISTANT_ID } from '@/model';
import { copyMessage } from '../actions/copyMessage';
import { useFavoriteToggle } from '../actions/useFavoriteToggle';
import { useMessageActions } from '../actions/useMessageActions';
import { openMessageEditor } from '../edit/editedMessage';
import type { MessageMenuHandlers } from '../menu/menuEntries';
import { useMessageContext } from '../MessageContext';
import { openVoiceChoiceIfNeeded } from '../voice/openVoiceChoiceIfNeeded';
import { showTranscript } from '../voice/transcriptVisibility';

/**
 * Returns a function that converts the text to a voice message. The text stays visible below the
 * player. Returns undefined if the chat does not support voice messages.
 */
function useConvertToVoiceMessage(content: string): (() => Promise<void>) | undefined {
  const { message, contact, convertToAudio } = useMessageContext();
  if (!convertToAudio) return undefined;
  return async () => {
    if (openVoiceChoiceIfNeeded(contact)) return;
    const signal = getSessionSignal();
    const hasBalance = await checkHasBalance();
    if (!hasBalance || signal.aborted) return;
    // The screen shows the converted message at once, so open its transcript without waiting until
    // the change is stored. If storing fails, the app repeats it later.
    runInBackground(Promise.resolve(convertToAudio(message.id, { content })), {
      module: 'RoleTextMessage',
      operation: 'convertToAudio',
    });
    showTranscript(message.id);
  };
}

/**
 * Returns the actions of the text's menu, except those of the translation. For messages from the
 * official assistant, the menu has fewer buttons.
 */
export function useTextMenuHandlers(content: string): MessageMenuHandlers {
  const { contact } = useMessageContext();
  const { messageId, onDelete, onRetry, onQuote } = useMessageActions();
  const onToggleFavorite = useFavoriteToggle({ type: 'text', content });
  const onConvertToAudio = useConvertToVoiceMessage(content);
  const onCopy = () => copyMessage(content);
  if (contact?.id === OFFICIAL_ASSISTANT_ID) return { onCopy, onRetry };
  return {
    onCopy,
    onRetry,
    onDelete,
    onQuote,
    onConvertToAudio,
    onToggleFavorite,
    onEdit: () => openMessageEditor({ content, msgId: messageId }),
  };
}
