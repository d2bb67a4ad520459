import { parseMessageContent, type LocalMessage, type RedPacketMessageContent } from '@/model';

export function getRedPacketContent(
  message?: LocalMessage | null,
): RedPacketMessageContent | undefined {
  const action = message && parseMessageContent(message.content);
  return action?.type === 'red_packet' ? action : undefined;
}
