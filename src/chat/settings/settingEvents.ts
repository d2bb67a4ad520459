import type { TrackProperties } from '@/core/analytics';
import type { Contact } from '@/model';

/** Describes the role to analytics. */
export const pageOf = ({ id, name }: Contact) => ({
  page_info: { id, title: name, type: 'ROLE' },
});

/** Describes the role and the template it was made from to analytics. */
export function originOf(contact: Contact): TrackProperties {
  const page = pageOf(contact);
  if (!contact.templateId) return page;
  return { ...page, content_add_info: { id: contact.templateId, type: 'TEMPLATE' } };
}
