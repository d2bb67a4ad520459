import type { BubbleThemeKey } from '@/ui/bubbles';
import { getThemeByCode } from '../resolveChatStyle';
import {
  getLocalizedStoreItemDescription,
  getLocalizedStoreItemName,
  type StoreItem,
} from '../storeItems';

/** A bubble theme that the shop offers. */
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

/**
 * Converts an item of the shop. Returns undefined for themes that this version of the app cannot
 * render.
 */
export function toBubbleShopItem(item: StoreItem): BubbleShopItem | undefined {
  const { id, code, name, description, contentConfig } = item;
  const themeKey = getThemeByCode(code);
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
