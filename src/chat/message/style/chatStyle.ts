import { createPersistedAtom, STORAGE_KEYS } from '@/core/state';
import type { BubbleThemeKey, ReadReceiptStyleKey } from '@/ui/bubbles';

/**
 * The user's colours for bubbles without a theme, in the format `#ff9cbe`. If a colour is missing
 * or empty, the app's colour is used.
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
 * The style of the bubbles in a conversation. At most one of `bubbleTheme` and `customBubbleStyle`
 * is set.
 */
export interface ChatStyleConfig {
  bubbleTheme?: BubbleThemeKey;
  customBubbleStyle?: CustomBubbleStyle;
  /** False if the user has chosen a style for the bubbles or the read receipts. */
  defaultBubble: boolean;
  readReceiptStyleKey: ReadReceiptStyleKey;
}

export const DEFAULT_CHAT_STYLE: ChatStyleConfig = {
  defaultBubble: true,
  readReceiptStyleKey: 'default',
};

/**
 * Maps conversation ids to styles. Chat screens fetch the styles and store them here, and message
 * bubbles read them. Persisted, so that chats have the right style immediately after the app
 * starts.
 */
export const chatStyleConfigMapAtom = createPersistedAtom<
  Readonly<Record<string, ChatStyleConfig>>
>(STORAGE_KEYS.CHAT_STYLES, {});
