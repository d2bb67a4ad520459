import type { AnalyticsProperties } from '@/core/analytics';
import type { Contact } from '@/model';

export const getRoleTrackInfo = ({ id, name }: Contact) => ({
  page_info: { id, title: name, type: 'ROLE' },
});

export function getRoleTrackInfoWithTemplate(contact: Contact): AnalyticsProperties {
  const page = getRoleTrackInfo(contact);
  if (!contact.templateId) return page;
  return { ...page, content_add_info: { id: contact.templateId, type: 'TEMPLATE' } };
}
