import { useEffect } from 'react';
import { useRouteParams } from '@/core/routes';
import { useContact } from '@/roles/contacts';
import { goBackOrToTabs } from '@/ui/kit';
import { CallPage } from './CallPage';

/** Opens a voice call with a role. Goes back if the link names an unknown or deleted role. */
export function TRTCPage() {
  const { id } = useRouteParams<{ id: string }>();
  const { contact } = useContact(id ?? '');
  const canBeCalled = !!contact && !contact.sourceDeleted;
  useEffect(() => {
    if (!canBeCalled) goBackOrToTabs();
  }, [canBeCalled]);
  return canBeCalled ? <CallPage contact={contact} /> : null;
}
