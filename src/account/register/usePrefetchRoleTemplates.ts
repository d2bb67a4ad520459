import { useQuery } from '@tanstack/react-query';
import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { getAppLanguage } from '@/core/i18n';
import { queryKeys } from '@/core/query';
import { useInfiniteFetchAll } from '@/core/query/useInfiniteFetchAll';
import { getTemplateRoleFilterTags } from '@/core/remote-config';
import { getTemplateRoleList } from '@/roles/templates';

/**
 * Loads the templates for new roles (AI characters) while the user registers, because the next
 * screen shows them.
 */
export function usePrefetchRoleTemplates(): void {
  const language = getAppLanguage();
  useInfiniteFetchAll({
    queryKey: [queryKeys.discoverRoles, language],
    fetcher: (page) => getTemplateRoleList(page, WITHOUT_ERROR_TOASTS),
    // Every registration step calls this hook, but the templates are fetched only once.
    staleTime: Infinity,
  });
  useQuery({
    queryKey: [queryKeys.templateRoleFilterTags, language],
    queryFn: async () => (await getTemplateRoleFilterTags()) ?? null,
    staleTime: Infinity,
  });
}
