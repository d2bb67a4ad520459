import { atomStore, pendingBubbleChangeAtom } from '@/core/state';
import type { CustomBubbleStyle } from '../../message/style/chatStyle';
import { clearLegacyCustomBubbleStyle } from '../legacyBubbleStyle';
import type { ChatStyleChange } from '../useSaveChatStyle';
import type { BubbleShopItem } from './bubbleShopItem';
import { trackBubbleStyleClick, type ChatBeingStyled } from './bubbleTracking';
import { hasCustomColors, toCustomChatBubbleConfig } from './customColors';

/**
 * Stores the name of the chat's new bubble style for the next prompt, so that the role mentions the
 * new style in its reply. Does nothing in groups.
 */
function mentionNewBubbleStyleInNextPrompt(
  chat: ChatBeingStyled,
  { name, description }: BubbleShopItem,
): void {
  if (chat.isGroup) return;
  atomStore.set(pendingBubbleChangeAtom, { contactId: chat.id, name, description });
}

/** Returns the settings that give this chat a bubble theme from the shop. */
export const buildShopBubbleStyleChange = (
  chat: ChatBeingStyled,
  item: BubbleShopItem,
): ChatStyleChange => ({
  changes: {
    chatBubbleSource: 'STORE_ITEM',
    chatBubbleItemId: item.id,
    customChatBubbleConfig: undefined,
  },
  onAccepted() {
    clearLegacyCustomBubbleStyle();
    mentionNewBubbleStyleInNextPrompt(chat, item);
    trackBubbleStyleClick(chat, 'edit_settings_click', { id: item.id, title: 'bubble_type' });
  },
});

/**
 * Returns the settings to save for a chat whose custom colours the user has edited. If no colour is
 * set, the chat gets the default bubbles.
 */
export const buildCustomBubbleStyleChange = (
  chat: ChatBeingStyled,
  colors: CustomBubbleStyle,
): ChatStyleChange => ({
  changes: {
    chatBubbleSource: hasCustomColors(colors) ? 'CUSTOM' : 'DEFAULT',
    chatBubbleItemId: undefined,
    customChatBubbleConfig: hasCustomColors(colors) ? toCustomChatBubbleConfig(colors) : undefined,
  },
  onAccepted() {
    clearLegacyCustomBubbleStyle();
    trackBubbleStyleClick(chat, 'edit_settings_click', { content: 'custom_bubble', title: 'type' });
  },
});
