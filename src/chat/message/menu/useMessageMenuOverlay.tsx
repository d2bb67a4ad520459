/*
 * Gives a screen one shared overlay menu: it returns the element to render along with the
 * functions that open and close it. Opening stores the position and the buttons, while closing
 * only flips the visibility flag.
 */
import { useMemo, useState } from 'react';
import type { MessageContextValue } from '../MessageContext';
import { MessageMenuOverlay, type OverlayMenuItem } from './MessageMenuOverlay';

type MenuHandlers = Required<Pick<MessageContextValue, 'openMenu' | 'closeMenu'>>;

interface OpenedMenu {
  layout: { x: number; y: number };
  items: readonly OverlayMenuItem[];
}

export function useMessageMenuOverlay() {
  const [isOpen, setIsOpen] = useState(false);
  // The content of the menu. Kept after the menu closes, because the buttons stay visible during
  // the closing animation.
  const [menu, setMenu] = useState<OpenedMenu>({ layout: { x: 0, y: 0 }, items: [] });
  // The empty dependency list is sufficient because state setters never change. Both functions
  // keep their identity across renders, so consumers do not update when the menu opens or closes.
  const handlers = useMemo(
    (): MenuHandlers => ({
      openMenu(layout, items) {
        setMenu({ layout, items });
        setIsOpen(true);
      },
      closeMenu: () => setIsOpen(false),
    }),
    [],
  );
  const overlay = (
    <MessageMenuOverlay
      visible={isOpen}
      layout={menu.layout}
      menuItems={menu.items}
      onClose={handlers.closeMenu}
    />
  );
  return { ...handlers, overlay };
}
