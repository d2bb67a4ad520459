import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { useRouteParams } from '@/core/routes';
import { showAlert } from '@/platform/alert';
import { useContact } from '@/roles/contacts';
import { Navbar, useLeaveGuard } from '@/ui/kit';
import { SaveBar } from '../page/SaveBar';
import { useChatStyle } from '../useChatStyle';
import type { BubbleShopItem } from './bubbleShopItem';
import { BubbleStyleTabs, type BubbleStyleTab } from './BubbleStyleTabs';
import { trackBubbleClick, useBubblePageView } from './bubbleTracking';
import { ColorSheet } from './ColorSheet';
import type { BubbleColorField } from './customColors';
import { CustomTab } from './CustomTab';
import { PreviewSection } from './PreviewSection';
import { ShopTab } from './ShopTab';
import { useBubbleSave } from './useBubbleSave';
import { useBubbleShop } from './useBubbleShop';
import { useCustomColors } from './useCustomColors';

type ChatBubbleRouteParams = {
  /** The role's contact id or the group's id. */
  id?: string;
  /** Id of the group's conversation. Undefined for 1:1 chats. */
  cid?: string;
  /** Id of the shop item that is selected when the screen opens. */
  itemId?: string;
};

/** The screen where the user chooses the style of the message bubbles in a chat. */
export function ChatBubble() {
  const { t } = useTranslation();
  const { id = '', cid: groupCid, itemId } = useRouteParams<ChatBubbleRouteParams>();
  const { contact } = useContact(id);
  const chat = { id, groupCid };
  const cid = groupCid || contact?.cid;
  useBubblePageView(chat);

  const { resolvedStyle, isLoading, details, isOffline, readAgain } = useChatStyle(cid);
  // Until the saved colours are loaded, show a loading state instead of the colour editor.
  // Otherwise the user could overwrite the saved colours with the defaults.
  const colorsPlaceholder =
    cid && !details ? { isLoading, isError: !isLoading, isOffline, onRetry: readAgain } : undefined;
  const themeInUse = resolvedStyle.bubbleTheme;
  const [tab, setTab] = useState<BubbleStyleTab>('shop');
  const isShop = tab === 'shop';
  const shop = useBubbleShop({ isOpen: isShop, isStyleLoading: isLoading, themeInUse, itemId });
  const colors = useCustomColors(resolvedStyle.customBubbleStyle);
  /** The colour that the user is editing in the sheet. Undefined while the sheet is closed. */
  const [editedField, setEditedField] = useState<BubbleColorField>();

  // Each tab has its own save button. Two saves can run at the same time, so each tab needs its own
  // state.
  const itemSave = useBubbleSave({ chat, cid });
  const colorSave = useBubbleSave({ chat, cid });

  const askToSaveColors = (next: () => void) => {
    const discard = () => {
      colors.discard();
      next();
    };
    showAlert(t('未保存的修改'), t('您有未保存的修改，是否保存？'), [
      { text: t('保存'), onPress: () => void colorSave.saveColors(colors.chosen, next) },
      { text: t('放弃修改'), style: 'destructive', onPress: discard },
      { text: t('取消'), style: 'cancel' },
    ]);
  };
  const hasUnsavedColors = !isShop && colors.hasChanges;
  // If the chat uses a theme, the user can save unchanged colours, too, because they replace the
  // theme.
  const canSaveColors = colors.hasChanges || Boolean(themeInUse);
  const leave = useLeaveGuard(hasUnsavedColors && !colorSave.isSaving, askToSaveColors);

  const switchTab = (next: BubbleStyleTab) => {
    trackBubbleClick(chat, 'decoration_catogory_click', {
      content: next === 'shop' ? 'bubble_store' : 'bubble_design',
    });
    if (next === 'shop') shop.resetSelection();
    setTab(next);
  };
  const handleTabChange = (next: BubbleStyleTab) => {
    if (next === tab) return;
    if (hasUnsavedColors) askToSaveColors(() => switchTab(next));
    else switchTab(next);
  };
  const selectItem = (item: BubbleShopItem) => {
    trackBubbleClick(chat, 'content_click', { id: item.id, type: 'STORE_BUBBLE' });
    shop.select(item.themeKey);
    itemSave.keepScreenOpen();
  };

  const { selectedItem, selectedTheme } = shop;
  const preview = (
    <PreviewSection theme={isShop ? selectedTheme : undefined} colors={colors.shown} />
  );
  return (
    <View className="flex-1 bg-surface">
      <Navbar transparent title={t('聊天气泡')} />
      <BubbleStyleTabs active={tab} onPress={handleTabChange} />
      {isShop ? (
        <ShopTab preview={preview} shop={shop} onChoose={selectItem} />
      ) : (
        <CustomTab
          preview={preview}
          placeholder={colorsPlaceholder}
          colors={colors.shown}
          onPressColor={setEditedField}
          onReset={colors.reset}
        />
      )}
      {isShop && selectedItem ? (
        <SaveBar
          isSaved={selectedTheme === themeInUse}
          disabled={!cid || itemSave.isSaving}
          onSave={() => void itemSave.saveItem(selectedItem, leave)}
        />
      ) : null}
      {isShop ? null : (
        <SaveBar
          disabled={!details || isLoading || colorSave.isSaving || !canSaveColors}
          onSave={() => void colorSave.saveColors(colors.chosen, leave)}
        />
      )}
      {editedField ? (
        <ColorSheet
          color={colors.shown[editedField]}
          onClose={() => setEditedField(undefined)}
          onConfirm={(color) => {
            colors.setColor(editedField, color);
            colorSave.keepScreenOpen();
            setEditedField(undefined);
          }}
        />
      ) : null}
    </View>
  );
}
