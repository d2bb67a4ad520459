import { persistedAtom, STORAGE_KEYS } from '@/core/state';
import type { BubbleThemeKey, ReadReceiptStyleKey } from '@/ui/bubbles';

/** Colours of plain bubbles as `#ff9cbe`. What is missing or empty is the theme's own. */
export interface CustomBubbleStyle {
  selfBackgroundColor?: string;
  selfBorderColor?: string;
  selfTextColor?: string;
  otherBackgroundColor?: string;
  otherBorderColor?: string;
  otherTextColor?: string;
}

/** How the bubbles of a conversation look. A theme and colours of one's own exclude each other. */
export interface ChatStyleConfig {
  bubbleTheme?: BubbleThemeKey;
  customBubbleStyle?: CustomBubbleStyle;
  /** The user has chosen nothing for this conversation. */
  defaultBubble: boolean;
  readReceiptStyleKey: ReadReceiptStyleKey;
}

export const DEFAULT_CHAT_STYLE: ChatStyleConfig = {
  defaultBubble: true,
  readReceiptStyleKey: 'default',
};

/**
 * By conversation id. Screens put in what they have looked up, and the bubbles read it. It is kept, so
 * that a chat has its own look from the first moment after a start.
 */
export const chatStyleConfigMapAtom = persistedAtom<Readonly<Record<string, ChatStyleConfig>>>(
  STORAGE_KEYS.CHAT_STYLES,
  {},
);
