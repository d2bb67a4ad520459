import type { ApiRequestOptions } from '@/core/api';
import { normalizeLanguageTag } from '@/core/i18n';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { Contact } from '@/model';
import {
  DatasetKey,
  getDataProxyItem,
  getDataProxyList,
  type RoleTemplateListQuery,
} from './dataProxyApi';

/**
 * A template: a ready-made role that the app offers. Most fields have the same names as in
 * `Contact`. The server guarantees none of the fields.
 */
export interface TemplateRole extends Omit<Partial<Contact>, 'avatar' | 'gender' | 'status'> {
  /** The id under which the template can be shared and opened. */
  templateId?: string;
  avatar?: string;
  gender?: string;
  /** The long introduction. `intro` is the short introduction. */
  details?: string;
  /** Not used by the app. `contactFromTemplate` removes this field when the user adds the role. */
  status?: unknown;
  /** Not used by the app. `contactFromTemplate` removes this field when the user adds the role. */
  order?: unknown;
}

/** Fetches a page of templates, by default in the app's current language. */
export const getTemplateRoleList = (
  params: Omit<RoleTemplateListQuery, 'datasetKey'> = {},
  options?: ApiRequestOptions,
) =>
  getDataProxyList<TemplateRole>(
    {
      datasetKey: DatasetKey.RoleTemplatesV2,
      page: 1,
      pageSize: 100,
      language: normalizeLanguageTag(SyncStorage.getItem(STORAGE_KEYS.LANGUAGE)),
      ...params,
    },
    options,
  );

/** Resolves to null if the template no longer exists. */
export async function getTemplateRoleDetail(templateId: string): Promise<TemplateRole | null> {
  const response = await getDataProxyItem<TemplateRole>({
    datasetKey: DatasetKey.RoleTemplatesV2,
    primaryValue: templateId,
  });
  return response?.data ?? null;
}
