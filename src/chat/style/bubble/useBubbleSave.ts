import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { pendingBubbleChangeAtom, store } from '@/core/state';
import { toast } from '@/platform/toast';
import type { ChatPersonalization } from '@/store/sync';
import { useScreenWork } from '@/ui/kit';
import type { CustomBubbleStyle } from '../../message/style/chatStyle';
import { clearLegacyCustomBubbleStyle } from '../legacyBubbleStyle';
import { saveChatStyle, tellSaveFailure } from '../saveChatStyle';
import type { BubbleShopItem } from './bubbleShopItem';
import { trackBubbleClick, type BubblePlace } from './bubbleTracking';
import { hasColors, toCustomChatBubbleConfig } from './customColors';

interface BubbleSaveInput {
  place: BubblePlace;
  /** Without a conversation there is nothing to save. */
  cid?: string;
}

interface BubbleChoice {
  changes: ChatPersonalization;
  noteSaved: () => void;
}

const chooseItem = (place: BubblePlace, item: BubbleShopItem): BubbleChoice => ({
  changes: {
    chatBubbleSource: 'STORE_ITEM',
    chatBubbleItemId: item.id,
    customChatBubbleConfig: undefined,
  },
  noteSaved: () => {
    const { name, description } = item;
    // The role says something about it in its next reply. In a group, nobody would.
    if (!place.groupCid) {
      store.set(pendingBubbleChangeAtom, { contactId: place.id, name, description });
    }
    trackBubbleClick(place, 'edit_settings_click', { id: item.id, title: 'bubble_type' });
  },
});

const chooseColors = (place: BubblePlace, colors: CustomBubbleStyle): BubbleChoice => ({
  changes: {
    chatBubbleSource: hasColors(colors) ? 'CUSTOM' : 'DEFAULT',
    chatBubbleItemId: undefined,
    customChatBubbleConfig: hasColors(colors) ? toCustomChatBubbleConfig(colors) : undefined,
  },
  noteSaved: () =>
    trackBubbleClick(place, 'edit_settings_click', { content: 'custom_bubble', title: 'type' }),
});

/** Saves a bubble of the shop or colours of one's own, and then does what is given. */
export function useBubbleSave({ place, cid }: BubbleSaveInput) {
  const { t } = useTranslation();
  const begin = useScreenWork();
  const [isSaving, setIsSaving] = useState(false);

  const save = async ({ changes, noteSaved }: BubbleChoice, next: () => void) => {
    if (!cid) return;
    const signal = getSessionSignal();
    const { isHere } = begin();
    setIsSaving(true);
    try {
      await rejectIfAborted(signal, saveChatStyle(cid, changes));
      clearLegacyCustomBubbleStyle();
      noteSaved();
      toast.success(t('保存成功'));
      if (isHere()) next();
    } catch (error) {
      tellSaveFailure(error);
    } finally {
      setIsSaving(false);
    }
  };
  return {
    isSaving,
    /** The user chooses anew, and the screen stays for that. */
    stay: () => void begin(),
    saveItem: (item: BubbleShopItem, next: () => void) => save(chooseItem(place, item), next),
    saveColors: (colors: CustomBubbleStyle, next: () => void) =>
      save(chooseColors(place, colors), next),
  };
}
