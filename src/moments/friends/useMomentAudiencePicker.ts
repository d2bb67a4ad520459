import { useState } from 'react';
import { atomStore, contactsAtom, tempSelectedFriendsAtom, useAtomValue } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact, type MomentAudienceMember } from '@/model';

/** Copies the friend's current name and avatar, so that later changes do not affect the post. */
const toMomentAudienceMember = ({ id, name, avatar }: Contact): MomentAudienceMember => ({
  id,
  name,
  avatar,
});

/**
 * The state of the list in which the user chooses friends: the search, the found friends and the
 * chosen friends. `confirm` saves the choice.
 */
export function useMomentAudiencePicker() {
  const contacts = useAtomValue(contactsAtom);
  const [search, setSearch] = useState('');
  const [chosenFriends, setChosen] = useState(() => atomStore.get(tempSelectedFriendsAtom));

  const searchText = search.toLowerCase();
  // Do not list the official assistant, which is a contact, but not a friend.
  const listedFriends = contacts.filter(
    ({ id, name }) => id !== OFFICIAL_ASSISTANT_ID && name.toLowerCase().includes(searchText),
  );
  const isChosen = (id: string) => chosenFriends.some((friend) => friend.id === id);
  const isAllChosen = listedFriends.length > 0 && listedFriends.every(({ id }) => isChosen(id));

  /**
   * Chooses all friends in the list. If all of them are already chosen, removes them from the
   * choice. Does not change friends that the search hides.
   */
  function toggleAll(): void {
    if (isAllChosen) {
      const listedIds = new Set(listedFriends.map(({ id }) => id));
      setChosen(chosenFriends.filter(({ id }) => !listedIds.has(id)));
      return;
    }
    const newFriends = listedFriends.filter(({ id }) => !isChosen(id));
    setChosen([...chosenFriends, ...newFriends.map(toMomentAudienceMember)]);
  }

  return {
    search,
    setSearch,
    listed: listedFriends,
    chosen: chosenFriends,
    isChosen,
    isAllChosen,
    toggle: (contact: Contact) =>
      setChosen((friends) =>
        friends.some(({ id }) => id === contact.id)
          ? friends.filter(({ id }) => id !== contact.id)
          : [...friends, toMomentAudienceMember(contact)],
      ),
    toggleAll,
    confirm: () => atomStore.set(tempSelectedFriendsAtom, chosenFriends),
  };
}
