import { useTranslation } from 'react-i18next';
import { ListPlaceholder } from '@/ui/kit';
import type { CustomBubbleStyle } from '../../message/style/chatStyle';
import { SaveBar } from '../page/SaveBar';
import { StyleListWithPreview } from '../page/StyleListWithPreview';
import { StyleTiles } from '../page/StyleTiles';
import type { useChatStyle } from '../useChatStyle';
import { useSaveChatStyle } from '../useSaveChatStyle';
import { buildShopBubbleStyleChange } from './bubbleStyleChanges';
import { BubbleShopCard } from './BubbleShopCard';
import { trackBubbleStyleClick, type ChatBeingStyled } from './bubbleTracking';
import { PreviewSection } from './PreviewSection';
import { useBubbleShop } from './useBubbleShop';

const GAP = 8;

interface ShopTabProps {
  chat: ChatBeingStyled;
  chatStyle: ReturnType<typeof useChatStyle>;
  /** The chat's custom colours. The preview shows them while no theme is selected. */
  customColors: CustomBubbleStyle;
  /** Id of the shop item that the user has chosen. */
  chosenItemId?: string;
  onChoose: (itemId: string) => void;
  onSaved: () => void;
}

/** The tab in which the user chooses a bubble theme from the shop. */
export function ShopTab({
  chat,
  chatStyle,
  customColors,
  chosenItemId,
  onChoose,
  onSaved,
}: ShopTabProps) {
  const { t } = useTranslation();
  const { items, listState, selectedTheme, selectedItem } = useBubbleShop(chatStyle, chosenItemId);
  const { canSave, save } = useSaveChatStyle(
    chat.cid,
    selectedItem && buildShopBubbleStyleChange(chat, selectedItem),
  );

  const choose = (id: string) => {
    trackBubbleStyleClick(chat, 'content_click', { id, type: 'STORE_BUBBLE' });
    onChoose(id);
  };
  return (
    <>
      <StyleListWithPreview
        preview={<PreviewSection theme={selectedTheme} colors={customColors} />}
        title={t('气泡样式')}
      >
        {items.length === 0 ? (
          <ListPlaceholder {...listState} />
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
                onPress={() => choose(item.id)}
              />
            )}
          />
        )}
      </StyleListWithPreview>
      {selectedItem ? (
        <SaveBar
          isSaved={selectedTheme === chatStyle.resolvedStyle.bubbleTheme}
          disabled={!canSave}
          onSave={() => void save(onSaved)}
        />
      ) : null}
    </>
  );
}
