import { useRef, useState } from 'react';
import type { Contact } from '@/model';
import { addRole } from './addRole';
import type { CreateContactOptions } from './createContact';

/**
 * Adds a discovered role to the user's own roles. `createContact` resolves to the id of the user's
 * role, or to `undefined` if that failed or another role is just being added.
 */
export function useCreateContact(options: CreateContactOptions = {}) {
  const [createLoading, setCreateLoading] = useState(false);
  const isRunning = useRef(false);

  const create = async (candidate?: Contact): Promise<string | undefined> => {
    if (!candidate || isRunning.current) return undefined;
    isRunning.current = true;
    setCreateLoading(true);
    try {
      return await addRole(candidate, options);
    } finally {
      isRunning.current = false;
      setCreateLoading(false);
    }
  };

  return { createContact: create, createLoading };
}
