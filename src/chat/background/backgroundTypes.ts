import type { Contact } from '@/model';

/** What a role may send unasked. */
export const BACKGROUND_MESSAGE_KEYS = ['text', 'voice_message', 'transfer', 'tap'] as const;

export type BackgroundMessageType = (typeof BACKGROUND_MESSAGE_KEYS)[number];

/** What a certain role may send, by its settings. */
export const getUsableTypes = ({ voice, allowTransfer }: Contact): BackgroundMessageType[] =>
  BACKGROUND_MESSAGE_KEYS.filter((type) => {
    if (type === 'voice_message') return !!voice && voice.frequency !== 'never';
    return type !== 'transfer' || allowTransfer !== false;
  });
