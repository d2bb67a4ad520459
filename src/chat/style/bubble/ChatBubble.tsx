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
import type { ColorField } from './customColors';
import { CustomTab } from './CustomTab';
import { PreviewSection } from './PreviewSection';
import { ShopTab } from './ShopTab';
import { useBubbleSave } from './useBubbleSave';
import { useBubbleShop } from './useBubbleShop';
import { useOwnColors } from './useOwnColors';

type ChatBubbleRouteParams = {
  /** The role's contact id, or the group's id. */
  id?: string;
  /** Only for a group: its conversation. */
  cid?: string;
  /** A bubble of the shop to begin with. */
  itemId?: string;
};

/** Where the user chooses the bubbles of one conversation. */
export function ChatBubble() {
  const { t } = useTranslation();
  const { id = '', cid: groupCid, itemId } = useRouteParams<ChatBubbleRouteParams>();
  const { contact } = useContact(id);
  const place = { id, groupCid };
  const cid = groupCid || contact?.cid;
  useBubblePageView(place);

  const { resolvedStyle, isLoading, details, isOffline, readAgain } = useChatStyle(cid);
  // Colours chosen before the chat's own are known would be saved over them.
  const missing =
    cid && !details ? { isLoading, isError: !isLoading, isOffline, onRetry: readAgain } : undefined;
  const themeInUse = resolvedStyle.bubbleTheme;
  const [tab, setTab] = useState<BubbleStyleTab>('shop');
  const isShop = tab === 'shop';
  const shop = useBubbleShop({ isOpen: isShop, isStyleLoading: isLoading, themeInUse, itemId });
  const colors = useOwnColors(resolvedStyle.customBubbleStyle);
  const [target, setTarget] = useState<ColorField>();

  const saving = { place, cid };
  const { isSaving: isItemSaving, saveItem, stay: stayForItem } = useBubbleSave(saving);
  const { isSaving: areColorsSaving, saveColors, stay: stayForColors } = useBubbleSave(saving);

  const askAboutColors = (next: () => void) => {
    const discard = () => {
      colors.discard();
      next();
    };
    showAlert(t('未保存的修改'), t('您有未保存的修改，是否保存？'), [
      { text: t('保存'), onPress: () => void saveColors(colors.chosen, next) },
      { text: t('放弃修改'), style: 'destructive', onPress: discard },
      { text: t('取消'), style: 'cancel' },
    ]);
  };
  const hasUnsavedColors = !isShop && colors.hasChanges;
  const leave = useLeaveGuard(hasUnsavedColors && !areColorsSaving, askAboutColors);

  const switchTab = (next: BubbleStyleTab) => {
    trackBubbleClick(place, 'decoration_catogory_click', {
      content: next === 'shop' ? 'bubble_store' : 'bubble_design',
    });
    if (next === 'shop') shop.startAgain();
    setTab(next);
  };
  const handleTabChange = (next: BubbleStyleTab) => {
    if (next === tab) return;
    if (hasUnsavedColors) askAboutColors(() => switchTab(next));
    else switchTab(next);
  };
  const choose = (item: BubbleShopItem) => {
    trackBubbleClick(place, 'content_click', { id: item.id, type: 'STORE_BUBBLE' });
    shop.select(item.themeKey);
    stayForItem();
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
        <ShopTab preview={preview} shop={shop} onChoose={choose} />
      ) : (
        <CustomTab
          preview={preview}
          missing={missing}
          colors={colors.shown}
          onPressColor={setTarget}
          onReset={colors.reset}
        />
      )}
      {isShop && selectedItem ? (
        <SaveBar
          isInUse={selectedTheme === themeInUse}
          disabled={!cid || isItemSaving}
          onSave={() => void saveItem(selectedItem, leave)}
        />
      ) : null}
      {isShop ? null : (
        <SaveBar
          disabled={!details || isLoading || areColorsSaving || (!themeInUse && !colors.hasChanges)}
          onSave={() => void saveColors(colors.chosen, leave)}
        />
      )}
      {target ? (
        <ColorSheet
          color={colors.shown[target]}
          onClose={() => setTarget(undefined)}
          onConfirm={(color) => {
            colors.setColor(target, color);
            stayForColors();
            setTarget(undefined);
          }}
        />
      ) : null}
    </View>
  );
}
