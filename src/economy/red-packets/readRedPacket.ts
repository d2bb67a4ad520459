import { readContent, type LocalMessage, type RedPacketAction } from '@/model';

/** The packet that a message holds, if it holds one. */
export function readRedPacket(message?: LocalMessage | null): RedPacketAction | undefined {
  const action = message && readContent(message.content);
  return action?.type === 'red_packet' ? action : undefined;
}
