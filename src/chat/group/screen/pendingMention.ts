import { useNavigation } from 'expo-router';
import { useEffect, type RefObject } from 'react';
import { pendingGroupMentionTextAtom, store, useAtom } from '@/core/state';
import type { GroupMember } from '@/model';
import type { ChatBarHandle } from '../../composer/types';
import { EVERYONE_ENTRY } from '../members/toggleFriend';

/*
 * Mentions of group members. The rows of the list and the sheet for mentions do not know the
 * composer, so they store the text of a mention in an atom. The composer's screen then inserts it.
 */

/** Returns the names that the composer treats as a mention, such as "@Mia". */
export const getMentionableNames = (members: readonly GroupMember[]): string[] => [
  ...members.map(({ name }) => name),
  EVERYONE_ENTRY.name,
];

/** Inserts a mention of these members into the composer of the group that has focus. */
export function mentionInComposer(members: readonly { id: string; name: string }[]): void {
  const isEveryone = members.some(({ id }) => id === EVERYONE_ENTRY.id);
  const names = isEveryone ? [EVERYONE_ENTRY.name] : members.map(({ name }) => name);
  store.set(pendingGroupMentionTextAtom, names.map((name) => `@${name} `).join(''));
}

/**
 * Inserts a mention that the user has chosen at the cursor. If several groups are open, only the
 * screen with focus does this. The user has chosen the mention there, so its composer is mounted.
 */
export function usePendingMention(composer: RefObject<ChatBarHandle | null>): void {
  const [text, setText] = useAtom(pendingGroupMentionTextAtom);
  const navigation = useNavigation();
  useEffect(() => {
    if (!text || !navigation.isFocused() || !composer.current) return;
    composer.current.insertText(text);
    setText(null);
  }, [text, navigation, composer, setText]);

  // Discard a mention that could not be inserted. Otherwise the next group would insert it.
  useEffect(() => () => store.set(pendingGroupMentionTextAtom, null), []);
}
