import { useTranslation } from 'react-i18next';
import type { BubbleThemeKey } from '@/ui/bubbles';
import { ListPlaceholder } from '@/ui/kit';
import type { CustomBubbleStyle } from '../../message/style/chatStyle';
import { SaveBar } from '../page/SaveBar';
import { StyleListWithPreview } from '../page/StyleListWithPreview';
import { StyleTiles } from '../page/StyleTiles';
import type { ChatStyleSaver } from '../useSaveChatStyle';
import { buildShopBubbleStyleChange } from './bubbleStyleChanges';
import { BubbleShopCard } from './BubbleShopCard';
import type { BubbleShopItem } from './bubbleShopItem';
import { trackBubbleStyleClick, type ChatBeingStyled } from './bubbleTracking';
import { PreviewSection } from './PreviewSection';
import type { BubbleShop } from './useBubbleShop';

const GAP = 8;

interface ShopTabProps {
  chat: ChatBeingStyled;
  shop: BubbleShop;
  /** The theme that the chat uses. Undefined if the chat has no theme. */
  themeInUse?: BubbleThemeKey;
  /** The chat's custom colours. The preview shows them while no theme is selected. */
  customColors: CustomBubbleStyle;
  styleSaver: ChatStyleSaver;
  onSaved: () => void;
}

/** The tab in which the user chooses a bubble theme from the shop. */
export function ShopTab({
  chat,
  shop,
  themeInUse,
  customColors,
  styleSaver,
  onSaved,
}: ShopTabProps) {
  const { t } = useTranslation();
  const { items, isLoading, isError, refetch, selectedTheme, selectedItem } = shop;

  const selectItem = (item: BubbleShopItem) => {
    trackBubbleStyleClick(chat, 'content_click', { id: item.id, type: 'STORE_BUBBLE' });
    shop.select(item.id);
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
          <StyleTiles
            label={t('气泡样式')}
            gap={GAP}
            rowGap={14}
            items={items}
            renderTile={(item) => (
              <BubbleShopCard
                item={item}
                isChosen={item.id === selectedItem?.id}
                onPress={() => selectItem(item)}
              />
            )}
          />
        )}
      </StyleListWithPreview>
      {selectedItem ? (
        <SaveBar
          isSaved={selectedTheme === themeInUse}
          disabled={!chat.cid || styleSaver.isSaving}
          onSave={() =>
            void styleSaver.save(buildShopBubbleStyleChange(chat, selectedItem), onSaved)
          }
        />
      ) : null}
    </>
  );
}
