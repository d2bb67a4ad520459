import { useEffect } from 'react';
import { AppState } from 'react-native';
import { appEvents, EVENTS } from '@/core/events';
import { isAppOpenInOtherBrowserTabAtom, useAtomValue } from '@/core/state';
import { useDatabaseInit } from '@/store';
import { areContactsLoaded } from './contactsLoaded';
import { ActiveInOtherTabModal } from './ActiveInOtherTabModal';
import { SignedInUserBackgroundTasks } from './SignedInUserBackgroundTasks';

/**
 * Opens the message database, which only one browser tab can use. Browsers load this component
 * after the chat screen, because the database's worker is large.
 */
export function MessageDatabaseInitializer() {
  useDatabaseInit();
  useEffect(() => {
    // `useDatabaseInit` may be waiting until the contacts are loaded. If they were loaded before
    // this component mounted, emit this event to open the database now.
    if (areContactsLoaded()) appEvents.emit(EVENTS.DATABASE_REINIT);
  }, []);
  useEffect(() => {
    // If the disk was too full to open the database, the user may have freed space in the meantime.
    const subscription = AppState.addEventListener('change', (state) => {
      if (state === 'active') appEvents.emit(EVENTS.DATABASE_RETRY);
    });
    return () => subscription.remove();
  }, []);
  const isOpenInOtherTab = useAtomValue(isAppOpenInOtherBrowserTabAtom);
  return isOpenInOtherTab ? <ActiveInOtherTabModal /> : <SignedInUserBackgroundTasks />;
}
