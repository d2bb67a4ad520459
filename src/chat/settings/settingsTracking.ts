import type { TrackProperties } from '@/core/analytics';
import type { Contact } from '@/model';

/** Describes the role to analytics. */
export const getRoleTrackInfo = ({ id, name }: Contact) => ({
  page_info: { id, title: name, type: 'ROLE' },
});

/** Describes the role and the template it was made from to analytics. */
export function getRoleTrackInfoWithTemplate(contact: Contact): TrackProperties {
  const page = getRoleTrackInfo(contact);
  if (!contact.templateId) return page;
  return { ...page, content_add_info: { id: contact.templateId, type: 'TEMPLATE' } };
}
