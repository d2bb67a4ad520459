import { getServerTime } from '@/core/api/serverTime';
import type { Contact } from '@/model';
import { backendToFrontendGenderMap, getContactDefaultValues, type TemplateRole } from '@/roles';

/** Builds the user's copy of a template, with the given id. */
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
