import { useQuery } from '@tanstack/react-query';
import { checkIsLoggedIn } from '@/core/api';
import { queryKeys } from '@/core/query';
import { contactsAtom, useAtomValue } from '@/core/state';
import type { Contact } from '@/model';
import { getTemplateRoleDetail, type TemplateRole } from '@/roles';
import { findContactByTemplateId } from './findContact';

export type LoadedTemplate = TemplateRole & { templateId: string };

const hasTemplateId = (template?: TemplateRole | null): template is LoadedTemplate =>
  !!template?.templateId;

interface TemplatePageData {
  /** Undefined until the template is loaded, or if it cannot be loaded. */
  template?: LoadedTemplate;
  /** The user's own copy of the template. Undefined if the user has not added the role. */
  chatRole?: Contact;
  isLoading: boolean;
  retry: () => void;
}

/** Loads a template, and finds the user's own copy of it. */
export function useTemplatePageData(templateId?: string): TemplatePageData {
  // There is no need to listen for sign-ins, because each sign-in mounts all screens again.
  const canFetch = !!templateId && checkIsLoggedIn();
  const { data, isLoading, refetch } = useQuery({
    queryKey: [queryKeys.templateRoleDetail, templateId],
    queryFn: () => getTemplateRoleDetail(templateId ?? ''),
    enabled: canFetch,
  });
  const contacts = useAtomValue(contactsAtom);
  return {
    template: hasTemplateId(data) ? data : undefined,
    // The link and the server may use different ids for the same template, so search for both ids.
    chatRole: findContactByTemplateId(contacts, templateId, data?.templateId),
    isLoading,
    retry: () => {
      if (canFetch) void refetch();
    },
  };
}
