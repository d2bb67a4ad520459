import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { ListPlaceholder } from '@/ui/kit';
import { StyleList } from '../page/StyleList';
import { StyleTiles } from '../page/StyleTiles';
import { BubbleShopCard } from './BubbleShopCard';
import type { BubbleShopItem } from './bubbleShopItem';
import type { BubbleShop } from './useBubbleShop';

const GAP = 8;

interface ShopTabProps {
  preview: ReactNode;
  shop: BubbleShop;
  onChoose: (item: BubbleShopItem) => void;
}

export function ShopTab({ preview, shop, onChoose }: ShopTabProps) {
  const { t } = useTranslation();
  const { items, isLoading, isError, refetch, selectedTheme } = shop;
  return (
    <StyleList preview={preview} title={t('气泡样式')}>
      {items.length === 0 ? (
        <ListPlaceholder isLoading={isLoading} isError={isError} onRetry={refetch} />
      ) : (
        <StyleTiles label={t('气泡样式')} gap={GAP} rowGap={14}>
          {items.map((item) => (
            <BubbleShopCard
              key={item.id}
              item={item}
              isChosen={item.themeKey === selectedTheme}
              onPress={() => onChoose(item)}
            />
          ))}
        </StyleTiles>
      )}
    </StyleList>
  );
}
