import type { ChatBarProps } from '../types';
import { useActionMenuItems, type ActionMenuItem } from './actionTiles';

interface ActionMenu {
  /** The entries of the composer's own menu. Not used if the screen renders another menu. */
  items: readonly ActionMenuItem[];
  /** Whether the button of the menu shows the red dot of a new feature. */
  hasRedDot: boolean;
}

/** Returns the action menu of a chat, or undefined if the menu would be empty. */
export function useActionMenu({
  chatId,
  handleSendImage,
  renderActionMenu,
}: ChatBarProps): ActionMenu | undefined {
  const items = useActionMenuItems(chatId, handleSendImage !== undefined);
  if (renderActionMenu) return { items, hasRedDot: false };
  if (items.length === 0) return undefined;
  return { items, hasRedDot: items.some(({ redDot }) => redDot !== undefined) };
}
