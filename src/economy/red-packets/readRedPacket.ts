import { parseMessageContent, type LocalMessage, type RedPacketAction } from '@/model';

export function readRedPacket(message?: LocalMessage | null): RedPacketAction | undefined {
  const action = message && parseMessageContent(message.content);
  return action?.type === 'red_packet' ? action : undefined;
}
