import { useTranslation } from 'react-i18next';
import type { BubbleThemeKey } from '@/ui/bubbles';
import { ListPlaceholder } from '@/ui/kit';
import type { CustomBubbleStyle } from '../../message/style/chatStyle';
import { SaveBar } from '../page/SaveBar';
import { StyleListWithPreview } from '../page/StyleListWithPreview';
import { StyleTiles } from '../page/StyleTiles';
import type { ChatStyleSaver } from '../useSaveChatStyle';
import { buildShopBubbleStyle } from './bubbleStyleChanges';
import { BubbleShopCard } from './BubbleShopCard';
import type { BubbleShopItem } from './bubbleShopItem';
import { trackBubbleStyleClick, type ChatIds } from './bubbleTracking';
import { PreviewSection } from './PreviewSection';
import type { BubbleShop } from './useBubbleShop';

const GAP = 8;

interface ShopTabProps {
  chat: ChatIds;
  shop: BubbleShop;
  /** The theme that the chat uses. Undefined if the chat has no theme. */
  themeInUse?: BubbleThemeKey;
  /** The chat's custom colours. The preview shows them while no theme is selected. */
  customColors: CustomBubbleStyle;
  /**
   * Whether a theme can be saved for this chat. False until the chat has a conversation on the
   * server.
   */
  canSave: boolean;
  styleSaver: ChatStyleSaver;
  onSaved: () => void;
}

/** The tab in which the user chooses a bubble theme from the shop. */
export function ShopTab({
  chat,
  shop,
  themeInUse,
  customColors,
  canSave,
  styleSaver,
  onSaved,
}: ShopTabProps) {
  const { t } = useTranslation();
  const { items, isLoading, isError, refetch, selectedTheme, selectedItem } = shop;

  const selectItem = (item: BubbleShopItem) => {
    trackBubbleStyleClick(chat, 'content_click', { id: item.id, type: 'STORE_BUBBLE' });
    shop.select(item.themeKey);
    styleSaver.keepScreenOpen();
  };
  return (
    <>
      <StyleListWithPreview
        preview={<PreviewSection theme={selectedTheme} colors={customColors} />}
        title={t('气泡样式')}
      >
        {items.length === 0 ? (
          <ListPlaceholder isLoading={isLoading} isError={isError} onRetry={refetch} />
        ) : (
          <StyleTiles label={t('气泡样式')} gap={GAP} rowGap={14}>
            {items.map((item) => (
              <BubbleShopCard
                key={item.id}
                item={item}
                isChosen={item.themeKey === selectedTheme}
                onPress={() => selectItem(item)}
              />
            ))}
          </StyleTiles>
        )}
      </StyleListWithPreview>
      {selectedItem ? (
        <SaveBar
          isSaved={selectedTheme === themeInUse}
          disabled={!canSave || styleSaver.isSaving}
          onSave={() => void styleSaver.save(buildShopBubbleStyle(chat, selectedItem), onSaved)}
        />
      ) : null}
    </>
  );
}
