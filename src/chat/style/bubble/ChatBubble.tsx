import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { useRouteParams } from '@/core/routes';
import { useContact } from '@/roles/contacts';
import { Navbar, useLeaveGuard } from '@/ui/kit';
import { useChatStyle } from '../useChatStyle';
import { BubbleStyleTabs, type BubbleStyleTab } from './BubbleStyleTabs';
import {
  trackBubbleStyleClick,
  useTrackBubbleStylePageView,
  type ChatBeingStyled,
} from './bubbleTracking';
import { CustomTab } from './CustomTab';
import { ShopTab } from './ShopTab';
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

  const [tab, setTab] = useState<BubbleStyleTab>('shop');
  const [chosenItemId, setChosenItemId] = useState(params.itemId);
  const chatStyle = useChatStyle(chat.cid);
  const colorEditor = useColorEditor(chat, chatStyle);
  const hasUnsavedColors = tab === 'custom' && colorEditor.hasUnsavedChanges;
  const leaveWithoutAsking = useLeaveGuard(hasUnsavedColors, colorEditor.askToSave);

  const openTab = (next: BubbleStyleTab) => {
    // The analytics service knows the event by this misspelt name.
    trackBubbleStyleClick(chat, 'decoration_catogory_click', {
      content: next === 'shop' ? 'bubble_store' : 'bubble_design',
    });
    setChosenItemId(undefined);
    setTab(next);
  };
  const handleTabPress = (next: BubbleStyleTab) => {
    if (next === tab) return;
    if (hasUnsavedColors) colorEditor.askToSave(() => openTab(next));
    else openTab(next);
  };

  return (
    <View className="flex-1 bg-surface">
      <Navbar transparent title={t('聊天气泡')} />
      <BubbleStyleTabs active={tab} onPress={handleTabPress} />
      {tab === 'shop' ? (
        <ShopTab
          chat={chat}
          chatStyle={chatStyle}
          customColors={colorEditor.colors}
          chosenItemId={chosenItemId}
          onChoose={setChosenItemId}
          onSaved={leaveWithoutAsking}
        />
      ) : (
        <CustomTab editor={colorEditor} onSaved={leaveWithoutAsking} />
      )}
    </View>
  );
}
