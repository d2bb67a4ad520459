import { useQuery } from '@tanstack/react-query';
import { getRedPacketConfig, getRedPacketIdToPass, type RedPacketActivity } from '@/ai/red-packets';
import { queryClient, queryKeys } from '@/core/query';
import { readContent, type LocalMessage, type StoredAction } from '@/model';

const NONE: RedPacketActivity[] = [];
const queryKey = [queryKeys.redPacketActivity];

/** The campaigns in which roles give red packets away, read once while the app runs. */
export function useRedPacketActivities() {
  const { data = NONE, isSuccess } = useQuery({
    queryKey,
    queryFn: getRedPacketConfig,
    staleTime: Infinity,
    gcTime: Infinity,
  });
  return { activities: data, isKnown: isSuccess };
}

/** What the user says or shows, not what has to do with money. */
const DRAWING: StoredAction['type'][] = ['text', 'sticker', 'tap', 'user_image', 'user_voice'];

/** Draws whether the role gives a red packet with its answer to this message. */
export const drawRedPacket = (message?: LocalMessage): string | undefined =>
  message && DRAWING.includes(readContent(message.content).type)
    ? getRedPacketIdToPass(queryClient.getQueryData<RedPacketActivity[]>(queryKey))
    : undefined;
