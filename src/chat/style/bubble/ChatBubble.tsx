import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { useRouteParams } from '@/core/routes';
import { useContact } from '@/roles/contacts';
import { Navbar, useLeaveGuard } from '@/ui/kit';
import { useChatStyle } from '../useChatStyle';
import { useSaveChatStyle } from '../useSaveChatStyle';
import { BubbleStyleTabs, type BubbleStyleTab } from './BubbleStyleTabs';
import { trackBubbleStyleClick, useTrackBubbleStylePageView } from './bubbleTracking';
import { CustomTab } from './CustomTab';
import { ShopTab } from './ShopTab';
import { useBubbleShop } from './useBubbleShop';
import { useColorEditor } from './useColorEditor';

type ChatBubbleRouteParams = {
  /** The id of the role or group on this device. */
  id?: string;
  /** The id of the group's conversation on the server. Missing for the chat of a single role. */
  cid?: string;
  /** Id of the shop item that is selected when the screen opens. */
  itemId?: string;
};

/**
 * Returns the chat whose bubbles the user edits. `cid` is the id of its conversation on the server,
 * which stores the style.
 */
function useChatIds({ id = '', cid: groupCid }: ChatBubbleRouteParams) {
  const { contact } = useContact(id);
  return { chat: { id, groupCid }, cid: groupCid || contact?.cid };
}

/**
 * The screen where the user chooses the message bubbles of a chat. One tab has themes from the
 * shop, and the other has custom colours. If the user leaves a tab with changed colours, asks
 * whether to save them.
 */
export function ChatBubble() {
  const { t } = useTranslation();
  const params = useRouteParams<ChatBubbleRouteParams>();
  const { chat, cid } = useChatIds(params);
  useTrackBubbleStylePageView(chat);

  const chatStyle = useChatStyle(cid);
  const themeInUse = chatStyle.resolvedStyle.bubbleTheme;
  const [tab, setTab] = useState<BubbleStyleTab>('shop');
  const shop = useBubbleShop({
    isOpen: tab === 'shop',
    isStyleLoading: chatStyle.isLoading,
    themeInUse,
    itemId: params.itemId,
  });
  // Each tab needs its own save state, because two saves can run at the same time. Keep the states
  // here, because a tab unmounts when the user opens the other tab.
  const styleSaver = useSaveChatStyle(cid);
  const colorEditor = useColorEditor({ chat, cid, chatStyle });

  const hasUnsavedColors = tab === 'custom' && colorEditor.hasChanges;
  const leave = useLeaveGuard(hasUnsavedColors && !colorEditor.isSaving, colorEditor.askToSave);

  const switchTab = (next: BubbleStyleTab) => {
    trackBubbleStyleClick(chat, 'decoration_catogory_click', {
      content: next === 'shop' ? 'bubble_store' : 'bubble_design',
    });
    if (next === 'shop') shop.resetSelection();
    setTab(next);
  };
  const handleTabChange = (next: BubbleStyleTab) => {
    if (next === tab) return;
    // Also ask while the colours are being saved, because the save may still fail.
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
          canSave={Boolean(cid)}
          styleSaver={styleSaver}
          onSaved={leave}
        />
      ) : (
        <CustomTab editor={colorEditor} onSaved={leave} />
      )}
    </View>
  );
}
