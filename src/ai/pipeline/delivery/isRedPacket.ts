import { parseMessageContent, type LocalMessage } from '@/model';

/**
 * Whether the message is a red packet (a gift of money). A red packet belongs to the user, so it
 * stays when the rest of a reply is deleted.
 */
export const isRedPacket = ({ content }: LocalMessage): boolean =>
  parseMessageContent(content).type === 'red_packet';
