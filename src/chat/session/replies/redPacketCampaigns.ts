import { queryOptions, useQuery } from '@tanstack/react-query';
import { getRedPacketConfig, getRedPacketIdToPass, type RedPacketCampaign } from '@/ai/red-packets';
import { queryClient, queryKeys } from '@/core/query';
import { parseMessageContent, type LocalMessage, type ParsedMessageContent } from '@/model';

const NO_CAMPAIGNS: RedPacketCampaign[] = [];

/** Fetches the campaigns once per start of the app. */
const campaignsQuery = queryOptions({
  queryKey: [queryKeys.redPacketActivity],
  queryFn: getRedPacketConfig,
  staleTime: Infinity,
  gcTime: Infinity,
});

/**
 * Returns the campaigns in which roles give red packets (gifts of money). `isKnown` is false until
 * they are fetched.
 */
export function useRedPacketCampaigns() {
  const { data = NO_CAMPAIGNS, isSuccess } = useQuery(campaignsQuery);
  return { campaigns: data, isKnown: isSuccess };
}

/**
 * Types of messages to which a role may reply with a red packet. Messages about money are excluded.
 */
const MESSAGE_TYPES_EARNING_RED_PACKETS: ParsedMessageContent['type'][] = [
  'text',
  'sticker',
  'tap',
  'user_image',
  'user_voice',
];

/**
 * Decides at random whether the reply to `question` includes a red packet, and returns the id of its
 * campaign. Each chat screen fetches the campaigns after its first paint. Until then, replies
 * include no red packets.
 */
export function chooseRandomRedPacketCampaignId(question?: LocalMessage): string | undefined {
  if (!question) return undefined;
  const { type } = parseMessageContent(question.content);
  if (!MESSAGE_TYPES_EARNING_RED_PACKETS.includes(type)) return undefined;
  return getRedPacketIdToPass(queryClient.getQueryData(campaignsQuery.queryKey));
}
