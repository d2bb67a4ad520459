import { useState } from 'react';
import { contactsAtom, store, tempSelectedFriendsAtom, useAtomValue } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact, type MomentFriend } from '@/model';

/** Stores the name and avatar that the friend has now. Later changes do not affect the moment. */
const toFriend = ({ id, name, avatar }: Contact): MomentFriend => ({ id, name, avatar });

/**
 * The list of friends with its search, and the chosen ones. The choice takes effect with `confirm`.
 */
export function useFriendChoice() {
  const contacts = useAtomValue(contactsAtom);
  const [search, setSearch] = useState('');
  const [chosenFriends, setChosen] = useState(() => store.get(tempSelectedFriendsAtom));

  const searchText = search.toLowerCase();
  // The official assistant is a contact, but not a friend.
  const listedFriends = contacts.filter(
    ({ id, name }) => id !== OFFICIAL_ASSISTANT_ID && name.toLowerCase().includes(searchText),
  );
  const isChosen = (id: string) => chosenFriends.some((friend) => friend.id === id);
  const isAllChosen = listedFriends.length > 0 && listedFriends.every(({ id }) => isChosen(id));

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
          : [...friends, toFriend(contact)],
      ),
    /**
     * Chooses all listed friends, or removes them from the choice if all are chosen. Friends that
     * the search hides stay as they are.
     */
    toggleAll: () =>
      setChosen(
        isAllChosen
          ? chosenFriends.filter((friend) => !listedFriends.some(({ id }) => id === friend.id))
          : [...chosenFriends, ...listedFriends.filter(({ id }) => !isChosen(id)).map(toFriend)],
      ),
    confirm: () => store.set(tempSelectedFriendsAtom, chosenFriends),
  };
}
