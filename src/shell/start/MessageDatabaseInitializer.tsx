import { useEffect } from 'react';
import { appEvents, EVENTS } from '@/core/events';
import { useDatabaseInit } from '@/store';
import { areContactsLoaded } from './contactsLoaded';
import { ActiveInOtherTabModal } from './ActiveInOtherTabModal';
import { SignedInUserBackgroundTasks } from './SignedInUserBackgroundTasks';

/**
 * Opens the message database. In browsers, only one tab can use the database; other tabs show a
 * message instead. Browsers load this component after the chat screen, because the database's
 * worker is large and would delay that screen.
 */
export function MessageDatabaseInitializer() {
  const { isOpenElsewhere } = useDatabaseInit();
  useEffect(() => {
    // This event opens the database. It may have been emitted before this component mounted, so
    // emit it again.
    if (areContactsLoaded()) appEvents.emit(EVENTS.DATABASE_REINIT);
  }, []);
  return isOpenElsewhere ? <ActiveInOtherTabModal /> : <SignedInUserBackgroundTasks />;
}
