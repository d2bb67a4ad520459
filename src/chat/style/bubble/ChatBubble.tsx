import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { useRouteParams } from '@/core/routes';
import { useContact } from '@/roles/contacts';
import { Navbar, useLeaveGuard } from '@/ui/kit';
import { useChatStyle } from '../useChatStyle';
import { useSaveChatStyle } from '../useSaveChatStyle';
import { BubbleStyleTabs, type BubbleStyleTab } from './BubbleStyleTabs';
import {
  trackBubbleStyleClick,
  useTrackBubbleStylePageView,
  type ChatBeingStyled,
} from './bubbleTracking';
import { CustomTab } from './CustomTab';
import { ShopTab } from './ShopTab';
import { useBubbleShop } from './useBubbleShop';
import { useColorEditor } from './useColorEditor';

type ChatBubbleRouteParams = {
  /** The id of the role or group on this device. */
  id?: string;
  /** The id of a group's conversation on the server. Missing for the chat of a single role. */
  cid?: string;
  /** Id of the shop item that is selected when the screen opens. */
  itemId?: string;
};

function useStyledChat({ id = '', cid: groupCid }: ChatBubbleRouteParams): ChatBeingStyled {
  const { contact } = useContact(id);
  return groupCid
    ? { isGroup: true, id, cid: groupCid }
    : { isGroup: false, id, cid: contact?.cid };
}

/**
 * The screen where the user chooses the message bubbles of a chat. One tab has themes from the
 * shop, and the other has custom colours. If the user leaves a tab with changed colours, asks
 * whether to save them.
 */
export function ChatBubble() {
  const { t } = useTranslation();
  const params = useRouteParams<ChatBubbleRouteParams>();
  const chat = useStyledChat(params);
  useTrackBubbleStylePageView(chat);

  const chatStyle = useChatStyle(chat.cid);
  const themeInUse = chatStyle.resolvedStyle.bubbleTheme;
  const [tab, setTab] = useState<BubbleStyleTab>('shop');
  const shop = useBubbleShop({
    isOpen: tab === 'shop',
    isStyleLoading: chatStyle.isLoading,
    themeInUse,
    initialItemId: params.itemId,
  });
  // After a shop theme was saved, the screen closes only if this value is unchanged. Opening the
  // custom tab changes the value, so the screen then stays open.
  const shopSelection = tab === 'shop' ? shop.selectedItem?.id : undefined;
  // Call this hook here, because `ShopTab` unmounts when the user opens the custom tab. That tab
  // needs its own save state (in `useColorEditor`), because two saves can run at the same time.
  const shopStyleSaver = useSaveChatStyle(chat.cid, shopSelection);
  const colorEditor = useColorEditor({ chat, chatStyle });

  const hasUnsavedColors = tab === 'custom' && colorEditor.hasUnsavedChanges;
  const leave = useLeaveGuard(hasUnsavedColors, colorEditor.askToSave);

  const switchTab = (next: BubbleStyleTab) => {
    // The analytics service knows the event by this misspelt name.
    trackBubbleStyleClick(chat, 'decoration_catogory_click', {
      content: next === 'shop' ? 'bubble_store' : 'bubble_design',
    });
    if (next === 'shop') shop.resetSelection();
    setTab(next);
  };
  const handleTabChange = (next: BubbleStyleTab) => {
    if (next === tab) return;
    if (hasUnsavedColors) colorEditor.askToSave(() => switchTab(next));
    else switchTab(next);
  };

  return (
    <View className="flex-1 bg-surface">
      <Navbar transparent title={t('聊天气泡')} />
      <BubbleStyleTabs active={tab} onPress={handleTabChange} />
      {tab === 'shop' ? (
        <ShopTab
          chat={chat}
          shop={shop}
          themeInUse={themeInUse}
          customColors={colorEditor.colors}
          styleSaver={shopStyleSaver}
          onSaved={leave}
        />
      ) : (
        <CustomTab editor={colorEditor} onSaved={leave} />
      )}
    </View>
  );
}
