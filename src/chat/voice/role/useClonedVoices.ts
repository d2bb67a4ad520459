import { useInfiniteQuery } from '@tanstack/react-query';
import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect } from 'react';
import { queryClient } from '@/core/query';
import { clonedVoicesQuery, voiceStatsQuery } from './clonedVoices';

/** All voices of the user's own, read anew whenever the screen comes into view. */
export function useClonedVoices() {
  const { data, isLoading, isError, isFetching, hasNextPage, fetchNextPage, refetch } =
    useInfiniteQuery(clonedVoicesQuery);

  const readAgain = useCallback(() => {
    void refetch({ cancelRefetch: false });
    void queryClient.prefetchQuery(voiceStatsQuery);
  }, [refetch]);
  useFocusEffect(readAgain);

  const goesOn = hasNextPage && !isFetching && !isError;
  useEffect(() => {
    if (goesOn) void fetchNextPage();
  }, [goesOn, fetchNextPage]);

  return {
    voices: data?.pages.flatMap(({ profiles }) => profiles) ?? [],
    isLoading,
    isError,
    readAgain,
  };
}
