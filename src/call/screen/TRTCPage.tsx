import { useEffect } from 'react';
import { useRouteParams } from '@/core/routes';
import { useContact } from '@/roles/contacts';
import { goBackOrToTabs } from '@/ui/kit';
import { CallPage } from './CallPage';

/** A voice call with a role. An address may be old, or name no role: then there is none. */
export function TRTCPage() {
  const { id } = useRouteParams<{ id: string }>();
  const { contact } = useContact(id ?? '');
  const canBeCalled = !!contact && !contact.sourceDeleted;
  useEffect(() => {
    if (!canBeCalled) goBackOrToTabs();
  }, [canBeCalled]);
  return canBeCalled ? <CallPage contact={contact} /> : null;
}
