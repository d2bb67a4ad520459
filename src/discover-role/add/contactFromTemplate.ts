import { getServerTime } from '@/core/api/serverTime';
import type { Contact } from '@/model';
import { backendToFrontendGenderMap, getContactDefaultValues, type TemplateRole } from '@/roles';

/** The role, under the given id, that a user would get from a ready-made one. */
export const contactFromTemplate = (
  { status, order, ...template }: TemplateRole,
  id: string,
): Contact => ({
  ...getContactDefaultValues(),
  ...template,
  id,
  name: template.name ?? '',
  gender: backendToFrontendGenderMap[template.gender ?? ''],
  lastMessageTime: getServerTime(),
});
