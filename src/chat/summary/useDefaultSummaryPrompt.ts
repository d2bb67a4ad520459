import { useQuery } from '@tanstack/react-query';
import { useTranslation } from 'react-i18next';
import { getSummaryPrompt } from '@/core/remote-config';

/**
 * Returns the prompt for summaries of chats whose role has no prompt of its own, in the language of
 * the app. Undefined until the prompt is loaded.
 */
export function useDefaultSummaryPrompt(): string | undefined {
  const { language } = useTranslation().i18n;
  const { data } = useQuery({
    queryKey: ['summaryPrompt', language],
    queryFn: getSummaryPrompt,
    staleTime: Infinity,
    gcTime: Infinity,
  });
  return data;
}
