import { useState } from 'react';
import { changeRole } from '@/core/state';
import type { Contact } from '@/model';

/** What the settings change of a role without asking its server record. */
interface ChatSettingValues {
  pinned: boolean;
  blockedByUser: boolean;
  background: string;
}

const read = ({ pinned = false, blockedByUser = false, background = '' }: Contact) => ({
  pinned,
  blockedByUser,
  background,
});

/**
 * The chat's own settings. They follow the role until one is changed here, and from then on show
 * what was chosen.
 */
export function useChatSettings(contact: Contact) {
  const [chosen, setChosen] = useState<ChatSettingValues>();
  return {
    values: chosen ?? read(contact),
    save<Field extends keyof ChatSettingValues>(field: Field, value: ChatSettingValues[Field]) {
      setChosen((earlier) => ({ ...(earlier ?? read(contact)), [field]: value }));
      changeRole(contact.id, { [field]: value });
    },
  };
}

export type ChatSettings = ReturnType<typeof useChatSettings>;
