import { pendingBubbleChangeAtom, store } from '@/core/state';
import type { CustomBubbleStyle } from '../../message/style/chatStyle';
import { clearLegacyCustomBubbleStyle } from '../legacyBubbleStyle';
import type { StyleChoice } from '../useStyleSave';
import type { BubbleShopItem } from './bubbleShopItem';
import { trackBubbleClick, type BubbleEditorChat } from './bubbleTracking';
import { hasCustomColors, toCustomChatBubbleConfig } from './customColors';

/** Makes the role mention the user's new bubbles in its next reply. Does nothing in groups. */
function announceBubblesToRole(
  chat: BubbleEditorChat,
  { name, description }: BubbleShopItem,
): void {
  if (chat.groupCid) return;
  store.set(pendingBubbleChangeAtom, { contactId: chat.id, name, description });
}

/** Returns what to save if the user has chosen a bubble theme from the shop. */
export const createShopItemChoice = (
  chat: BubbleEditorChat,
  item: BubbleShopItem,
): StyleChoice => ({
  changes: {
    chatBubbleSource: 'STORE_ITEM',
    chatBubbleItemId: item.id,
    customChatBubbleConfig: undefined,
  },
  handleSaved() {
    clearLegacyCustomBubbleStyle();
    announceBubblesToRole(chat, item);
    trackBubbleClick(chat, 'edit_settings_click', { id: item.id, title: 'bubble_type' });
  },
});

/**
 * Returns what to save after the user has edited the custom colours. If no colour is set, the chat
 * gets the default bubbles.
 */
export const createCustomColorsChoice = (
  chat: BubbleEditorChat,
  colors: CustomBubbleStyle,
): StyleChoice => ({
  changes: {
    chatBubbleSource: hasCustomColors(colors) ? 'CUSTOM' : 'DEFAULT',
    chatBubbleItemId: undefined,
    customChatBubbleConfig: hasCustomColors(colors) ? toCustomChatBubbleConfig(colors) : undefined,
  },
  handleSaved() {
    clearLegacyCustomBubbleStyle();
    trackBubbleClick(chat, 'edit_settings_click', { content: 'custom_bubble', title: 'type' });
  },
});
