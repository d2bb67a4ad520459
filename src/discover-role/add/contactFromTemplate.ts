import { getServerTime } from '@/core/api/serverTime';
import type { Contact } from '@/model';
import { backendToFrontendGenderMap, getContactDefaultValues, type TemplateRole } from '@/roles';

/** Creates the user's own role from a template (a ready-made role that the app offers). */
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
