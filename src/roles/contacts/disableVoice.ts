import type { Contact } from '@/model';

/** Turns voice messages off for roles whose voice was deleted. */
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
