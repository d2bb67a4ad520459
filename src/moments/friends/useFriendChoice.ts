import { useState } from 'react';
import { contactsAtom, store, tempSelectedFriendsAtom, useAtomValue } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact, type MomentFriend } from '@/model';

/** What is kept of a friend is how they were when they were chosen. */
const toFriend = ({ id, name, avatar }: Contact): MomentFriend => ({ id, name, avatar });

/** The friends on the list, and those among them who are chosen. */
export function useFriendChoice() {
  const contacts = useAtomValue(contactsAtom);
  const [search, setSearch] = useState('');
  const [chosen, setChosen] = useState(() => store.get(tempSelectedFriendsAtom));

  const wanted = search.toLowerCase();
  // The announcements stand among the contacts, and are nobody's friend.
  const listed = contacts.filter(
    ({ id, name }) => id !== OFFICIAL_ASSISTANT_ID && name.toLowerCase().includes(wanted),
  );
  const isChosen = (id: string) => chosen.some((friend) => friend.id === id);
  const isAllChosen = listed.length > 0 && listed.every(({ id }) => isChosen(id));

  return {
    search,
    setSearch,
    listed,
    chosen,
    isChosen,
    isAllChosen,
    toggle: (contact: Contact) =>
      setChosen((friends) =>
        friends.some(({ id }) => id === contact.id)
          ? friends.filter(({ id }) => id !== contact.id)
          : [...friends, toFriend(contact)],
      ),
    /** Friends whom the search hides stay as they are. */
    toggleAll: () =>
      setChosen(
        isAllChosen
          ? chosen.filter((friend) => !listed.some(({ id }) => id === friend.id))
          : [...chosen, ...listed.filter(({ id }) => !isChosen(id)).map(toFriend)],
      ),
    confirm: () => store.set(tempSelectedFriendsAtom, chosen),
  };
}
