import { useMemo, useState } from 'react';
import type { MessageContextValue } from '../MessageContext';
import { MessageMenuOverlay } from './MessageMenuOverlay';

type MenuHandlers = Required<Pick<MessageContextValue, 'openMenu' | 'closeMenu'>>;
type Shown = Parameters<MenuHandlers['openMenu']>;

/** The overlay of a screen, hidden until one of its rows opens it with entries of its own. */
export function useMenuOverlay() {
  const [isOpen, setIsOpen] = useState(false);
  const [[layout, menuItems], setShown] = useState<Shown>([{ x: 0, y: 0 }, []]);
  const handlers = useMemo(
    (): MenuHandlers => ({
      openMenu(...shown) {
        setShown(shown);
        setIsOpen(true);
      },
      closeMenu: () => setIsOpen(false),
    }),
    [],
  );
  const overlay = (
    <MessageMenuOverlay
      visible={isOpen}
      layout={layout}
      menuItems={menuItems}
      onClose={handlers.closeMenu}
    />
  );
  return { ...handlers, overlay };
}
