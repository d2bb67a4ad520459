import { persistedAtom, STORAGE_KEYS } from '@/core/state';
import type { BubbleThemeKey, ReadReceiptStyleKey } from '@/ui/bubbles';

/**
 * Colours of bubbles without a theme, in the format `#ff9cbe`. Missing or empty colours come from
 * the app's theme.
 */
export interface CustomBubbleStyle {
  selfBackgroundColor?: string;
  selfBorderColor?: string;
  selfTextColor?: string;
  otherBackgroundColor?: string;
  otherBorderColor?: string;
  otherTextColor?: string;
}

/**
 * The style of a conversation's bubbles. `bubbleTheme` and `customBubbleStyle` exclude each other.
 */
export interface ChatStyleConfig {
  bubbleTheme?: BubbleThemeKey;
  customBubbleStyle?: CustomBubbleStyle;
  /** Whether the user has chosen no style for this conversation. */
  defaultBubble: boolean;
  readReceiptStyleKey: ReadReceiptStyleKey;
}

export const DEFAULT_CHAT_STYLE: ChatStyleConfig = {
  defaultBubble: true,
  readReceiptStyleKey: 'default',
};

/**
 * Styles by conversation id. Chat screens fetch and store them here, and bubbles read them. The
 * atom is persisted, so that chats have their style right after the app starts.
 */
export const chatStyleConfigMapAtom = persistedAtom<Readonly<Record<string, ChatStyleConfig>>>(
  STORAGE_KEYS.CHAT_STYLES,
  {},
);
