import { skipToken, useQuery } from '@tanstack/react-query';
import { queryKeys } from '@/core/query';
import { getChatDetails } from '@/store/sync';

/** When the conversation with a role began; nothing while that is not known. */
export function useChatStart(cid?: string): number | undefined {
  const { data } = useQuery({
    queryKey: [queryKeys.chatDetails, cid],
    // The cabinet does without it.
    queryFn: cid ? () => getChatDetails(cid, { hideError: true }) : skipToken,
  });
  const start = data ? new Date(data.createdAt).getTime() : NaN;
  return Number.isFinite(start) ? start : undefined;
}
