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
import { trackBubbleClick, type BubbleChat } from './bubbleTracking';
import { hasColors, toCustomChatBubbleConfig } from './customColors';

interface BubbleSaveInput {
  chat: BubbleChat;
  /** The conversation whose style is saved. Saving does nothing until this id is known. */
  cid?: string;
}

interface BubbleChoice {
  changes: ChatPersonalization;
  /** Sends an analytics event. Called after the server has saved the changes. */
  trackSave: () => void;
}

const createShopItemChoice = (chat: BubbleChat, item: BubbleShopItem): BubbleChoice => ({
  changes: {
    chatBubbleSource: 'STORE_ITEM',
    chatBubbleItemId: item.id,
    customChatBubbleConfig: undefined,
  },
  trackSave: () => {
    const { name, description } = item;
    // In 1:1 chats, the role mentions the new bubble in its next reply.
    if (!chat.groupCid) {
      store.set(pendingBubbleChangeAtom, { contactId: chat.id, name, description });
    }
    trackBubbleClick(chat, 'edit_settings_click', { id: item.id, title: 'bubble_type' });
  },
});

const createColorsChoice = (chat: BubbleChat, colors: CustomBubbleStyle): BubbleChoice => ({
  changes: {
    chatBubbleSource: hasColors(colors) ? 'CUSTOM' : 'DEFAULT',
    chatBubbleItemId: undefined,
    customChatBubbleConfig: hasColors(colors) ? toCustomChatBubbleConfig(colors) : undefined,
  },
  trackSave: () =>
    trackBubbleClick(chat, 'edit_settings_click', { content: 'custom_bubble', title: 'type' }),
});

/**
 * Returns a function that saves a shop bubble or custom colours for a conversation, and then calls
 * `next` if the user is still on the screen. Shows failures in a toast.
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
    /** Call this when the user chooses again during a save. That save then does not call `next`. */
    keepScreenOpen: () => void beginTask(),
    saveItem: (item: BubbleShopItem, next: () => void) =>
      save(createShopItemChoice(chat, item), next),
    saveColors: (colors: CustomBubbleStyle, next: () => void) =>
      save(createColorsChoice(chat, colors), next),
  };
}
