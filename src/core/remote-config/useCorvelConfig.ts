import { useQuery } from '@tanstack/react-query';
import { queryKeys } from '../query';
import { getPromptExtra } from './getters';

const ONE_HOUR = 3_600_000;

export const fetchCorvelConfig = async () => ({ promptExtra: await getPromptExtra() });

/** What is appended to the AI prompts: of the chats, and of roles that write first. */
export function useCorvelConfig() {
  const { data, isLoading } = useQuery({
    queryKey: [queryKeys.corvelConfig],
    queryFn: fetchCorvelConfig,
    staleTime: ONE_HOUR,
  });
  return {
    systemPromptExtra: data?.promptExtra.systemPromptExtra || '',
    backgroundPromptExtra: data?.promptExtra.backgroundPromptExtra || '',
    isLoading,
  };
}
