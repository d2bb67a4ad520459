import { parseMessageContent, type LocalMessage, type RedPacketAction } from '@/model';

/** Returns the red packet in a message, if there is one. */
export function readRedPacket(message?: LocalMessage | null): RedPacketAction | undefined {
  const action = message && parseMessageContent(message.content);
  return action?.type === 'red_packet' ? action : undefined;
}
