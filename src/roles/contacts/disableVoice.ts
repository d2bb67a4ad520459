import type { Contact } from '@/model';

/** Turns off voice messages for all roles that use a deleted voice. */
export const disableVoiceOnContactsUsingVoiceId = (
  contacts: Contact[],
  voiceId: string,
): Contact[] =>
  voiceId
    ? contacts.map((contact) =>
        contact.voice?.voiceId === voiceId
          ? { ...contact, voice: { frequency: 'never' } }
          : contact,
      )
    : contacts;
