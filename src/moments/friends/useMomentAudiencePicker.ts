import { useState } from 'react';
import { atomStore, contactsAtom, tempSelectedFriendsAtom, useAtomValue } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact, type MomentAudienceMember } from '@/model';

/** Copies the friend's current name and avatar, so that later changes do not affect the post. */
const toMomentAudienceMember = ({ id, name, avatar }: Contact): MomentAudienceMember => ({
  id,
  name,
  avatar,
});

const containsFriend = (friends: readonly { id: string }[], friendId: string): boolean =>
  friends.some(({ id }) => id === friendId);

/**
 * The state of the list in which the user selects friends: the search text, the matching friends
 * and the selected friends. `confirm` saves the selection.
 */
export function useMomentAudiencePicker() {
  const contacts = useAtomValue(contactsAtom);
  const [search, setSearch] = useState('');
  const [chosenFriends, setChosenFriends] = useState(() => atomStore.get(tempSelectedFriendsAtom));

  const searchText = search.toLowerCase();
  // Do not list the official assistant, which is a contact, but not a friend.
  const listedFriends = contacts.filter(
    ({ id, name }) => id !== OFFICIAL_ASSISTANT_ID && name.toLowerCase().includes(searchText),
  );
  const isChosen = (id: string) => containsFriend(chosenFriends, id);
  const isAllChosen = listedFriends.length > 0 && listedFriends.every(({ id }) => isChosen(id));

  /**
   * Selects all friends in the list, or deselects them if all are already selected. Does not change
   * friends that the search hides.
   */
  function toggleAll(): void {
    setChosenFriends((friends) => {
      if (isAllChosen) return friends.filter(({ id }) => !containsFriend(listedFriends, id));
      const newFriends = listedFriends.filter(({ id }) => !containsFriend(friends, id));
      return [...friends, ...newFriends.map(toMomentAudienceMember)];
    });
  }

  function toggle(contact: Contact): void {
    setChosenFriends((friends) =>
      containsFriend(friends, contact.id)
        ? friends.filter(({ id }) => id !== contact.id)
        : [...friends, toMomentAudienceMember(contact)],
    );
  }

  return {
    search,
    setSearch,
    listed: listedFriends,
    chosen: chosenFriends,
    isChosen,
    isAllChosen,
    toggle,
    toggleAll,
    confirm: () => atomStore.set(tempSelectedFriendsAtom, chosenFriends),
  };
}
