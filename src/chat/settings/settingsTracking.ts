import type { AnalyticsProperties } from '@/core/analytics';
import type { Contact } from '@/model';

export const getRoleAnalyticsProperties = ({ id, name }: Contact) => ({
  page_info: { id, title: name, type: 'ROLE' },
});

export function getRoleAndTemplateAnalyticsProperties(contact: Contact): AnalyticsProperties {
  const page = getRoleAnalyticsProperties(contact);
  if (!contact.templateId) return page;
  return { ...page, content_add_info: { id: contact.templateId, type: 'TEMPLATE' } };
}
