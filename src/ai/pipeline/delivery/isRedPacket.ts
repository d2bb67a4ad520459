import { parseMessageContent, type LocalMessage } from '@/model';

/**
 * Whether the message is a red packet. Red packets hold money that belongs to the user, so they
 * stay when the rest of a reply is deleted.
 */
export const isRedPacket = ({ content }: LocalMessage): boolean =>
  parseMessageContent(content).type === 'red_packet';
