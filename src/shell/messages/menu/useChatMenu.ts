import { useCallback, useState } from 'react';
import type { ChatGroup, Contact } from '@/model';
import type { PressPoint } from '@/ui/kit/menu/openMenuAtPress';
import type { Chat } from '../listConversations';

/** The chat whose menu is open, and the position where the user pressed its row. */
export type ChatMenuState = Chat & { at: PressPoint };

export function useChatMenu() {
  const [menu, setMenu] = useState<ChatMenuState>();
  const openContactMenu = useCallback(
    (contact: Contact, at: PressPoint) => setMenu({ kind: 'contact', contact, at }),
    [],
  );
  const openGroupMenu = useCallback(
    (group: ChatGroup, at: PressPoint) => setMenu({ kind: 'group', group, at }),
    [],
  );
  return { menu, openContactMenu, openGroupMenu, close: () => setMenu(undefined) };
}
