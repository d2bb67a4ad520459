import { useNavigation } from 'expo-router';
import { useEffect, type RefObject } from 'react';
import { atomStore, pendingGroupMentionTextAtom, useAtom } from '@/core/state';
import type { ChatBarHandle } from '../../composer/types';
import { EVERYONE_OPTION } from '../members/toggleFriend';

/*
 * The user chooses whom to mention in a row of the message list or in a sheet. These components have
 * no reference to the composer, so they call `queueMentionForComposer`, which stores the text in an
 * atom. `useInsertPendingMention` then inserts the text into the composer.
 */

/** Stores a mention of these members, which the composer of the visible group then inserts. */
export function queueMentionForComposer(members: readonly { id: string; name: string }[]): void {
  const isEveryone = members.some(({ id }) => id === EVERYONE_OPTION.id);
  const names = isEveryone ? [EVERYONE_OPTION.name] : members.map(({ name }) => name);
  atomStore.set(pendingGroupMentionTextAtom, names.map((name) => `@${name} `).join(''));
}

/**
 * Inserts the text from `queueMentionForComposer`, such as "@Noa", into the visible composer.
 * Composers on covered screens ignore the text.
 */
export function useInsertPendingMention(composer: RefObject<ChatBarHandle | null>): void {
  const [text, setText] = useAtom(pendingGroupMentionTextAtom);
  const navigation = useNavigation();
  // This effect need not run when the focus changes: when the user chooses a mention, the screen of
  // the group already has focus.
  useEffect(() => {
    if (!text || !navigation.isFocused() || !composer.current) return;
    composer.current.insertText(text);
    setText(null);
  }, [text, navigation, composer, setText]);

  // If the composer was not ready, the text is still in the atom when the screen closes. Discard it,
  // or the next group would insert it.
  useEffect(() => () => atomStore.set(pendingGroupMentionTextAtom, null), []);
}
