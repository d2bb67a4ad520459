import { skipToken, useQuery } from '@tanstack/react-query';
import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { queryKeys } from '@/core/query';
import { getChatDetails } from '@/store/sync';

/**
 * Fetches the time at which a chat began, in milliseconds. Returns undefined while the time is
 * loading, or if it cannot be loaded.
 */
export function useChatStartTime(cid?: string): number | undefined {
  const { data } = useQuery({
    queryKey: [queryKeys.chatDetails, cid],
    // Show no error, because the gifts can also be shown without the start date of the chat.
    queryFn: cid ? () => getChatDetails(cid, WITHOUT_ERROR_TOASTS) : skipToken,
  });
  const start = data ? new Date(data.createdAt).getTime() : NaN;
  return Number.isFinite(start) ? start : undefined;
}
