import type { ChatPersonalization, CustomChatBubbleConfig } from '@/store/sync';
import {
  BUBBLE_CODE_TO_THEME,
  resolveReadReceiptStyleFromCode,
  type BubbleThemeKey,
  type ReadReceiptStyleKey,
} from '@/ui/bubbles';
import type { CustomBubbleStyle } from '../message/style/chatStyle';
import type { StoreItem } from './storeItems';

export interface ResolvedChatStyle {
  bubbleTheme?: BubbleThemeKey;
  customBubbleStyle?: CustomBubbleStyle;
  readReceiptStyleKey: ReadReceiptStyleKey;
  /** The user has chosen neither a bubble nor a read-receipt style. */
  isDefault: boolean;
}

/** A theme that this version does not know is none. */
export const getThemeOfCode = (code?: string): BubbleThemeKey | undefined =>
  code && Object.hasOwn(BUBBLE_CODE_TO_THEME, code)
    ? BUBBLE_CODE_TO_THEME[code as keyof typeof BUBBLE_CODE_TO_THEME]
    : undefined;

/** On the server, the user's bubble is the right one. */
const toCustomStyle = ({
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

type Bubble = Pick<ResolvedChatStyle, 'bubbleTheme' | 'customBubbleStyle'>;

function resolveBubbleStyle(
  { chatBubbleSource, chatBubbleItemId, customChatBubbleConfig }: ChatPersonalization,
  codes: ReadonlyMap<string, string>,
  legacyStyle?: CustomBubbleStyle,
): Bubble | undefined {
  switch (chatBubbleSource || 'DEFAULT') {
    case 'CUSTOM':
      return customChatBubbleConfig
        ? { customBubbleStyle: toCustomStyle(customChatBubbleConfig) }
        : undefined;
    case 'STORE_ITEM': {
      const bubbleTheme = getThemeOfCode(codes.get(chatBubbleItemId ?? ''));
      return bubbleTheme && { bubbleTheme };
    }
    case 'DEFAULT':
      return legacyStyle && { customBubbleStyle: legacyStyle };
  }
}

/** What the server says of a conversation, as the app draws it. */
export function resolveChatStyle(
  details: ChatPersonalization | undefined,
  items: readonly StoreItem[] = [],
  legacyStyle?: CustomBubbleStyle,
): ResolvedChatStyle {
  if (!details) return { readReceiptStyleKey: 'default', isDefault: true };
  const codes = new Map(items.map(({ id, code }) => [id, code]));
  const bubble = resolveBubbleStyle(details, codes, legacyStyle);
  const { readStyleItemId } = details;
  return {
    ...bubble,
    readReceiptStyleKey: resolveReadReceiptStyleFromCode(codes.get(readStyleItemId ?? '')),
    isDefault: !bubble && !readStyleItemId,
  };
}
