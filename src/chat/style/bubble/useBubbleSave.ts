import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { pendingBubbleChangeAtom, store } from '@/core/state';
import { toast } from '@/platform/toast';
import type { ChatPersonalization } from '@/store/sync';
import { useScreenTask } from '@/ui/kit';
import type { CustomBubbleStyle } from '../../message/style/chatStyle';
import { clearLegacyCustomBubbleStyle } from '../legacyBubbleStyle';
import { saveChatStyle, showSaveError } from '../saveChatStyle';
import type { BubbleShopItem } from './bubbleShopItem';
import { trackBubbleClick, type BubbleEditorChat } from './bubbleTracking';
import { hasCustomColors, toCustomChatBubbleConfig } from './customColors';

interface BubbleSaveInput {
  chat: BubbleEditorChat;
  /** Id of the conversation whose style is saved. While it is undefined, saving does nothing. */
  cid?: string;
}

interface BubbleChoice {
  changes: ChatPersonalization;
  /** Sends an analytics event. Called after the server has accepted the change. */
  trackSave: () => void;
}

const createShopItemChoice = (chat: BubbleEditorChat, item: BubbleShopItem): BubbleChoice => ({
  changes: {
    chatBubbleSource: 'STORE_ITEM',
    chatBubbleItemId: item.id,
    customChatBubbleConfig: undefined,
  },
  trackSave: () => {
    const { name, description } = item;
    // In chats with a single role, store the change, so that the role mentions the new bubble in
    // its next reply.
    if (!chat.groupCid) {
      store.set(pendingBubbleChangeAtom, { contactId: chat.id, name, description });
    }
    trackBubbleClick(chat, 'edit_settings_click', { id: item.id, title: 'bubble_type' });
  },
});

const createColorsChoice = (chat: BubbleEditorChat, colors: CustomBubbleStyle): BubbleChoice => ({
  changes: {
    chatBubbleSource: hasCustomColors(colors) ? 'CUSTOM' : 'DEFAULT',
    chatBubbleItemId: undefined,
    customChatBubbleConfig: hasCustomColors(colors) ? toCustomChatBubbleConfig(colors) : undefined,
  },
  trackSave: () =>
    trackBubbleClick(chat, 'edit_settings_click', { content: 'custom_bubble', title: 'type' }),
});

/**
 * Returns a function that saves a bubble theme or custom colours for a conversation. After a
 * successful save, calls `next` if the user is still on the screen. Shows errors in a toast.
 */
export function useBubbleSave({ chat, cid }: BubbleSaveInput) {
  const { t } = useTranslation();
  const beginTask = useScreenTask();
  const [isSaving, setIsSaving] = useState(false);

  const save = async ({ changes, trackSave }: BubbleChoice, next: () => void) => {
    if (!cid) return;
    const signal = getSessionSignal();
    const { isStillCurrent } = beginTask();
    setIsSaving(true);
    try {
      await rejectIfAborted(signal, saveChatStyle(cid, changes));
      clearLegacyCustomBubbleStyle();
      trackSave();
      toast.success(t('保存成功'));
      if (isStillCurrent()) next();
    } catch (error) {
      showSaveError(error);
    } finally {
      setIsSaving(false);
    }
  };
  return {
    isSaving,
    /**
     * Call this when the user selects another style while a save is running. The screen then stays
     * open after that save, because `next` is not called.
     */
    keepScreenOpen: () => void beginTask(),
    saveItem: (item: BubbleShopItem, next: () => void) =>
      save(createShopItemChoice(chat, item), next),
    saveColors: (colors: CustomBubbleStyle, next: () => void) =>
      save(createColorsChoice(chat, colors), next),
  };
}
