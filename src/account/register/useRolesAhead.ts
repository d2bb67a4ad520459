import { useQuery } from '@tanstack/react-query';
import { QUIETLY } from '@/core/api';
import { getDefaultLanguageCode } from '@/core/i18n';
import { queryKeys } from '@/core/query';
import { useInfiniteFetchAll } from '@/core/query/useInfiniteFetchAll';
import { getTemplateRoleFilterTags } from '@/core/remote-config';
import { getTemplateRoleList } from '@/roles/templates';

/** Fetches what a new user looks for first, while the questions are answered. */
export function useRolesAhead(): void {
  const language = getDefaultLanguageCode();
  useInfiniteFetchAll({
    queryKey: [queryKeys.discoverRoles, language],
    fetcher: (page) => getTemplateRoleList(page, QUIETLY),
    // Each step asks for them again, and finds them there.
    staleTime: Infinity,
  });
  useQuery({
    queryKey: [queryKeys.templateRoleFilterTags, language],
    queryFn: async () => (await getTemplateRoleFilterTags()) ?? null,
    staleTime: Infinity,
  });
}
