import { DEFAULT_REPLY_LANGUAGE_CODE, LANGUAGE_NAME_MAP } from '@/ai';
import { getContacts } from '@/core/state';
import { buildFallbackBriefCard } from '../memories';
import type { GroupMemberIdAndName } from './types';

/** Describes a member of the group to the AI model that writes the member's messages. */
export interface GroupMemberBrief {
  roleId: string;
  name: string;
  briefCard: string;
  /** The name of the language in Chinese, like the rest of the prompt. */
  replyLanguageName: string;
  disableActionDescription?: boolean;
}

export function buildMemberBriefs(members: readonly GroupMemberIdAndName[]): GroupMemberBrief[] {
  const contacts = new Map(getContacts().map((contact) => [contact.id, contact]));
  return members.map(({ roleId, name }) => {
    const contact = contacts.get(roleId);
    const card = contact && (contact.groupBriefCard?.trim() || buildFallbackBriefCard(contact));
    return {
      roleId,
      name,
      briefCard: card ?? name,
      replyLanguageName:
        LANGUAGE_NAME_MAP[contact?.languageCode ?? ''] ??
        LANGUAGE_NAME_MAP[DEFAULT_REPLY_LANGUAGE_CODE]!,
      disableActionDescription: contact?.disableActionDescription,
    };
  });
}
