import { useEffect } from 'react';
import { appEvents, EVENTS } from '@/core/events';
import { useDatabaseInit } from '@/store';
import { areContactsLoaded } from './contactsLoaded';
import { ActiveInOtherTabModal } from './ActiveInOtherTabModal';
import { UserServices } from './UserServices';

/**
 * Opens the message database. In browsers, only one tab can use the database; other tabs show a
 * message instead. Browsers load this component after the chat screen, because the database's
 * worker is large and would delay that screen.
 */
export function MessageDatabase() {
  const { isOpenElsewhere } = useDatabaseInit();
  useEffect(() => {
    // The database opens when the contacts have loaded. If they were loaded before this component
    // mounted, open the database now.
    if (areContactsLoaded()) appEvents.emit(EVENTS.DATABASE_REINIT);
  }, []);
  return isOpenElsewhere ? <ActiveInOtherTabModal /> : <UserServices />;
}
