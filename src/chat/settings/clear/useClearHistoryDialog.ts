import { useNavigation } from 'expo-router';
import type { NavigationProp, ParamListBase } from 'expo-router/react-navigation';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { reportError } from '@/core/diagnostics';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import type { Contact } from '@/model';
import { MODAL_TOAST_PROVIDER_KEY, toast } from '@/platform/toast';
import { useContact } from '@/roles/contacts';
import { deleteChat } from '@/session';
import { cancelAllPendingReplies } from '../../session/replies/pendingReplies';
import { stopRepliesAndClearOpenScreens } from './stopRepliesAndClearOpenScreens';
import { reopenChat } from './reopenChat';

type ContactUpdaters = Pick<
  ReturnType<typeof useContact>,
  'clearContactLastMessage' | 'updateContactPendingTransfers' | 'updateContactPendingRedPackets'
>;

/**
 * Clears a chat on the device and on the server. Rejects if the deletion fails, or if the user
 * signs out.
 */
export async function deleteChatHistoryEverywhere(
  chatId: string,
  role: ContactUpdaters,
): Promise<void> {
  // Clear the open chat and stop all replies before the deletion. Otherwise, the chat could store
  // deleted messages again.
  role.clearContactLastMessage();
  stopRepliesAndClearOpenScreens(chatId);
  await rejectIfAborted(getSessionSignal(), deleteChat(chatId));
  // Cancel the pending replies after the deletion, not before. If the deletion failed, the user
  // would otherwise lose replies that are already paid for.
  cancelAllPendingReplies(chatId);
  role.updateContactPendingTransfers({ type: 'clear' });
  role.updateContactPendingRedPackets({ type: 'clear' });
}

/**
 * Asks the user for confirmation, and then clears a chat. Returns the state of the dialog, and the
 * functions that its buttons call.
 */
export function useClearHistoryDialog({ id, name }: Contact) {
  const { t } = useTranslation();
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const role = useContact(id);
  const [state, setState] = useState<'idle' | 'asking' | 'clearing'>('idle');

  const clear = async () => {
    if (state === 'clearing') return;
    const signal = getSessionSignal();
    setState('clearing');
    try {
      await deleteChatHistoryEverywhere(id, role);
    } catch (error) {
      // After a sign-out, this screen closes, so leave its state as it is.
      if (signal.aborted) return;
      const context = { module: 'chat', operation: 'clearChatHistory', chatId: id };
      reportError(error, { ...context, chatName: name ?? '' });
      // Show the error in front of the dialog. The API client's own toast may be hidden behind the
      // dialog, and does not appear while the device is offline.
      toast.error(t('请稍后重试'), { providerKey: MODAL_TOAST_PROVIDER_KEY });
      setState('asking');
      return;
    }
    toast.success(t('清空聊天记录成功'));
    setState('idle');
    reopenChat(navigation, id);
  };

  return {
    isAsking: state !== 'idle',
    isClearing: state === 'clearing',
    ask: () => setState('asking'),
    cancel: () => setState((current) => (current === 'clearing' ? current : 'idle')),
    clear,
  };
}
