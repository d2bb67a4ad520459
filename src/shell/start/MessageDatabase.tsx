import { useEffect } from 'react';
import { appEvents, EVENTS } from '@/core/events';
import { useDatabaseInit } from '@/store';
import { areContactsThere } from './contactsThere';
import { OpenElsewhere } from './OpenElsewhere';
import { RoleServices } from './RoleServices';

/**
 * Puts the message database into service, and says so when another tab has it. In a browser it
 * comes after the chat's screen, which would otherwise load beside the database's large worker.
 */
export function MessageDatabase() {
  const { isOpenElsewhere } = useDatabaseInit();
  useEffect(() => {
    if (areContactsThere()) appEvents.emit(EVENTS.DATABASE_REINIT);
  }, []);
  return isOpenElsewhere ? <OpenElsewhere /> : <RoleServices />;
}
