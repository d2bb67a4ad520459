import { useQuery } from '@tanstack/react-query';
import { queryKeys } from '../query';
import { getPromptExtra } from './gettersWithoutFallback';

const CONFIG_STALE_TIME_MS = 3_600_000;

export const fetchCorvelConfig = async () => ({ promptExtra: await getPromptExtra() });

/** Returns the additional texts for the AI prompts from Corvel, the configuration service. */
export function useCorvelConfig() {
  const { data, isLoading } = useQuery({
    queryKey: [queryKeys.corvelConfig],
    queryFn: fetchCorvelConfig,
    staleTime: CONFIG_STALE_TIME_MS,
  });
  return {
    systemPromptExtra: data?.promptExtra.systemPromptExtra || '',
    backgroundPromptExtra: data?.promptExtra.backgroundPromptExtra || '',
    isLoading,
  };
}
