import type { Contact, ContactVoice } from '@/model';

/** Roles fall silent when the voice that they speak with is deleted. */
export const disableVoiceOnContactsUsingVoiceId = (
  contacts: Contact[],
  voiceId: string,
): Contact[] =>
  voiceId
    ? contacts.map((contact) =>
        contact.voice?.voiceId === voiceId
          ? { ...contact, voice: { frequency: 'never' } as ContactVoice }
          : contact,
      )
    : contacts;
