import type { Contact } from '@/model';

/** Of which role's chat the settings are. */
export const pageOf = ({ id, name }: Contact) => ({
  page_info: { id, title: name, type: 'ROLE' },
});

/** The same, and from which template the role was made. */
export const originOf = (contact: Contact) => ({
  ...pageOf(contact),
  ...(contact.templateId && {
    content_add_info: { id: contact.templateId, type: 'TEMPLATE' },
  }),
});
