import type { Contact } from '@/model';

/**
 * The types of messages that a role can send on its own, without a preceding message from the user.
 */
export const BACKGROUND_MESSAGE_KEYS = ['text', 'voice_message', 'transfer', 'tap'] as const;

export type ProactiveMessageType = (typeof BACKGROUND_MESSAGE_KEYS)[number];

export const getAllowedProactiveMessageTypes = ({
  voice,
  allowTransfer,
}: Contact): ProactiveMessageType[] =>
  BACKGROUND_MESSAGE_KEYS.filter((type) => {
    if (type === 'voice_message') return !!voice && voice.frequency !== 'never';
    return type !== 'transfer' || allowTransfer !== false;
  });
