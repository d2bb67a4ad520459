import type { BubbleThemeKey } from '@/ui/bubbles';
import { findBubbleThemeKey } from '../resolveChatStyle';
import {
  getLocalizedStoreItemDescription,
  getLocalizedStoreItemName,
  type StoreItem,
} from '../storeItems';

export interface BubbleShopItem {
  id: string;
  code: string;
  name: string;
  description?: string;
  themeKey: BubbleThemeKey;
  tags: string[];
}

export function getStoreItemTags(contentConfig: StoreItem['contentConfig']): string[] {
  const tags = contentConfig?.tags;
  if (!Array.isArray(tags)) return [];
  return tags.flatMap((tag) => (typeof tag === 'string' && tag.trim()) || []);
}

/** Converts a shop item. Returns undefined if this app version does not know the item's theme. */
function toBubbleShopItem(item: StoreItem): BubbleShopItem | undefined {
  const { id, code, name, description, contentConfig } = item;
  const themeKey = findBubbleThemeKey(code);
  return (
    themeKey && {
      id,
      code,
      name: getLocalizedStoreItemName(name, contentConfig?.locales),
      description: getLocalizedStoreItemDescription(description, contentConfig?.locales),
      themeKey,
      tags: getStoreItemTags(contentConfig),
    }
  );
}

/** Converts the shop items. Skips those with a theme that this app version does not know. */
export const toBubbleShopItems = (items: readonly StoreItem[]): BubbleShopItem[] =>
  items.map(toBubbleShopItem).filter((item) => item !== undefined);
