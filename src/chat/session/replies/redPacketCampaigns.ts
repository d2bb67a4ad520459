import { useQuery } from '@tanstack/react-query';
import { getRedPacketConfig, getRedPacketIdToPass, type RedPacketCampaign } from '@/ai/red-packets';
import { queryClient, queryKeys } from '@/core/query';
import { parseMessageContent, type LocalMessage, type ParsedMessageContent } from '@/model';

const NO_CAMPAIGNS: RedPacketCampaign[] = [];
const queryKey = [queryKeys.redPacketActivity];

/**
 * Returns the campaigns in which roles give red packets (gifts of money). `isKnown` is false until
 * they are fetched, which happens once per start of the app.
 */
export function useRedPacketCampaigns() {
  const { data = NO_CAMPAIGNS, isSuccess } = useQuery({
    queryKey,
    queryFn: getRedPacketConfig,
    staleTime: Infinity,
    gcTime: Infinity,
  });
  return { campaigns: data, isKnown: isSuccess };
}

/**
 * Types of messages to which a role may reply with a red packet (a gift of money). Messages about
 * money are excluded.
 */
const MESSAGE_TYPES_EARNING_RED_PACKETS: ParsedMessageContent['type'][] = [
  'text',
  'sticker',
  'tap',
  'user_image',
  'user_voice',
];

/**
 * Returns undefined if the reply includes no red packet, or if `useRedPacketCampaigns` has not
 * fetched the campaigns yet.
 */
export function chooseRandomRedPacketCampaignId(message?: LocalMessage): string | undefined {
  if (!message) return undefined;
  const { type } = parseMessageContent(message.content);
  if (!MESSAGE_TYPES_EARNING_RED_PACKETS.includes(type)) return undefined;
  return getRedPacketIdToPass(queryClient.getQueryData<RedPacketCampaign[]>(queryKey));
}
