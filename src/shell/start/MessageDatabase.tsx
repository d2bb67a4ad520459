import { useEffect } from 'react';
import { appEvents, EVENTS } from '@/core/events';
import { useDatabaseInit } from '@/store';
import { areContactsLoaded } from './contactsLoaded';
import { OpenInAnotherTab } from './OpenInAnotherTab';
import { RoleServices } from './RoleServices';

/**
 * Opens the message database, or shows that another tab of the browser uses it. In browsers, this
 * loads after the chat screen, because the database's worker is large and would delay that screen.
 */
export function MessageDatabase() {
  const { isOpenElsewhere } = useDatabaseInit();
  useEffect(() => {
    // The database opens when the contacts are loaded. If they were loaded before this component
    // mounted, request the opening now.
    if (areContactsLoaded()) appEvents.emit(EVENTS.DATABASE_REINIT);
  }, []);
  return isOpenElsewhere ? <OpenInAnotherTab /> : <RoleServices />;
}
