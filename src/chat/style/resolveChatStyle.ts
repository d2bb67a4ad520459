import type { ChatPersonalization, CustomChatBubbleConfig } from '@/store/sync';
import {
  BUBBLE_CODE_TO_THEME,
  resolveReadReceiptStyleFromCode,
  type BubbleThemeKey,
} from '@/ui/bubbles';
import type { ChatStyleConfig, CustomBubbleStyle } from '../message/style/chatStyle';
import type { StoreItem } from './storeItems';

/**
 * Returns the bubble theme of a shop item with this code. Returns undefined if this app version
 * does not know the theme.
 */
export const findBubbleThemeKey = (code?: string): BubbleThemeKey | undefined =>
  code && Object.hasOwn(BUBBLE_CODE_TO_THEME, code)
    ? BUBBLE_CODE_TO_THEME[code as keyof typeof BUBBLE_CODE_TO_THEME]
    : undefined;

/** Converts the colours from the server's format, in which `rightBubble` is the user's bubble. */
const toCustomBubbleStyle = ({
  rightBubble: self,
  leftBubble: other,
}: Partial<CustomChatBubbleConfig>): CustomBubbleStyle => ({
  selfBackgroundColor: self?.backgroundColor,
  selfBorderColor: self?.borderColor,
  selfTextColor: self?.textColor,
  otherBackgroundColor: other?.backgroundColor,
  otherBorderColor: other?.borderColor,
  otherTextColor: other?.textColor,
});

type BubbleStyle = Pick<ChatStyleConfig, 'bubbleTheme' | 'customBubbleStyle'>;

function resolveBubbleStyle(
  { chatBubbleSource, chatBubbleItemId, customChatBubbleConfig }: ChatPersonalization,
  itemCodes: ReadonlyMap<string, string>,
  legacyStyle?: CustomBubbleStyle,
): BubbleStyle | undefined {
  switch (chatBubbleSource || 'DEFAULT') {
    case 'CUSTOM':
      return customChatBubbleConfig
        ? { customBubbleStyle: toCustomBubbleStyle(customChatBubbleConfig) }
        : undefined;
    case 'STORE_ITEM': {
      const bubbleTheme = findBubbleThemeKey(itemCodes.get(chatBubbleItemId ?? ''));
      return bubbleTheme && { bubbleTheme };
    }
    case 'DEFAULT':
      return legacyStyle && { customBubbleStyle: legacyStyle };
  }
}

/**
 * Converts the style settings of a conversation from the server's format to the app's format. Uses
 * `legacyStyle` if the user has not chosen a bubble style.
 */
export function resolveChatStyle(
  details: ChatPersonalization,
  items: readonly StoreItem[] = [],
  legacyStyle?: CustomBubbleStyle,
): ChatStyleConfig {
  const itemCodes = new Map(items.map(({ id, code }) => [id, code]));
  const bubble = resolveBubbleStyle(details, itemCodes, legacyStyle);
  const { readStyleItemId } = details;
  return {
    ...bubble,
    readReceiptStyleKey: resolveReadReceiptStyleFromCode(itemCodes.get(readStyleItemId ?? '')),
    defaultBubble: !bubble && !readStyleItemId,
  };
}
