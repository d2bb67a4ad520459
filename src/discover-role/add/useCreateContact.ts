import { useRef, useState } from 'react';
import type { Contact } from '@/model';
import { createContact, type CreateContactOptions } from './createContact';

/** Adds one discovered role at a time. */
export function useCreateContact(options: CreateContactOptions = {}) {
  const [createLoading, setCreateLoading] = useState(false);
  const isRunning = useRef(false);

  const create = async (candidate?: Contact): Promise<boolean> => {
    if (!candidate || isRunning.current) return false;
    isRunning.current = true;
    setCreateLoading(true);
    try {
      return await createContact(candidate, options);
    } finally {
      isRunning.current = false;
      setCreateLoading(false);
    }
  };

  return { createContact: create, createLoading };
}
