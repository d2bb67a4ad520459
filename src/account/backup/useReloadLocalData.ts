import { router } from 'expo-router';
import { useCallback } from 'react';
import { contactsAtom, momentsAtom, readStoredJson, STORAGE_KEYS, store } from '@/core/state';
import type { Contact, MomentItem } from '@/model';

/** Gives what takes the stored roles and moments into the running app and returns to the tabs. */
export const useReloadLocalData = () =>
  useCallback(() => {
    const contacts = readStoredJson<Contact[] | null>(STORAGE_KEYS.CONTACTS, null);
    const moments = readStoredJson<MomentItem[] | null>(STORAGE_KEYS.MOMENTS, null);
    if (contacts) store.set(contactsAtom, contacts);
    if (moments) store.set(momentsAtom, moments);
    router.dismissTo('/(tabs)');
  }, []);
