import { useNavigation } from 'expo-router';
import type { NavigationProp, ParamListBase } from 'expo-router/react-navigation';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { reportError } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import type { Contact } from '@/model';
import { MODAL_TOAST_PROVIDER_KEY, toast } from '@/platform/toast';
import { useScreenTaskStarter } from '@/ui/kit';
import { useExclusiveTask } from '@/ui/kit/useExclusiveTask';
import { deleteChatHistoryEverywhere } from './deleteChatHistoryEverywhere';
import { reopenChat } from './reopenChat';

/**
 * Asks the user for confirmation, and then clears a chat. Returns the state of the dialog, and the
 * functions that its buttons call.
 */
export function useClearHistoryDialog({ id, name }: Contact) {
  const { t } = useTranslation();
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const startScreenTask = useScreenTaskStarter();
  const { isBusy: isClearing, run } = useExclusiveTask();
  const [isOpen, setIsOpen] = useState(false);

  const clear = () =>
    run(async () => {
      const signal = getSessionSignal();
      const { isStillCurrent } = startScreenTask();
      try {
        await deleteChatHistoryEverywhere(id);
      } catch (error) {
        if (signal.aborted) return;
        const context = { module: 'chat', operation: 'clearChatHistory', chatId: id };
        reportError(error, { ...context, chatName: name ?? '' });
        // Show the error in front of the dialog, which stays open. The API client's own toast may
        // be hidden behind the dialog, and does not appear while the device is offline.
        toast.error(t('请稍后重试'), { providerKey: MODAL_TOAST_PROVIDER_KEY });
        return;
      }
      toast.success(t('清空聊天记录成功'));
      setIsOpen(false);
      if (isStillCurrent()) reopenChat(navigation, id);
    });

  return {
    isOpen,
    isClearing,
    open: () => setIsOpen(true),
    close() {
      if (!isClearing) setIsOpen(false);
    },
    clear,
  };
}
